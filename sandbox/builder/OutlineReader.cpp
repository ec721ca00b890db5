// Reads an outline: splits lines into words, nests them by indentation, and expands the directives.

#include "sandbox/builder/Outline.h"

#include <fmt/format.h>

namespace
{
using Variables = std::map<std::string, std::string, std::less<>>;

// Sums and products of numbers and variables, with brackets; `/` is real division, `%` the remainder.
class Arithmetic
{
public:
    // Keeps a view of the text and references to the rest, so all three must outlive the
    // calculation.
    Arithmetic(std::string_view text, const Variables& variables, const Node& node)
        : m_text(text), m_variables(variables), m_node(node)
    {}

    // Sum, Product and Factor call each other and take what they understand off the front of
    // m_text. For 1+2*3, Sum gets 1 from the first Product and 6 from the second. Anything left
    // over is an error. Blanks are not skipped, so "n + 1" fails.
    double Evaluate()
    {
        const double value = Sum();
        if (!m_text.empty())
            m_node.Fail(fmt::format("cannot calculate with \"{}\"", m_text));
        return value;
    }

private:
    bool Accept(char symbol)
    {
        const bool found = m_text.starts_with(symbol);
        // The bool counts as 0 or 1 characters.
        m_text.remove_prefix(found);
        return found;
    }

    // Works from left to right: 10-3-2 is 5.
    double Sum()
    {
        for (double value = Product();;)
        {
            if (Accept('+'))
                value += Product();
            else if (Accept('-'))
                value -= Product();
            else
                return value;
        }
    }

    double Product()
    {
        for (double value = Factor();;)
        {
            if (Accept('*'))
                value *= Factor();
            else if (Accept('/'))
                value /= Factor();
            else if (Accept('%'))
                value = std::fmod(value, Factor());
            else
                return value;
        }
    }

    // A leading minus, a bracketed sum, or a word. The minus binds to the factor behind it, so
    // -2*3 is (-2)*3.
    double Factor()
    {
        if (Accept('-'))
            return -Factor();
        if (Accept('('))
        {
            const double value = Sum();
            if (!Accept(')'))
                m_node.Fail("a bracket is not closed");
            return value;
        }
        const std::string_view word = m_text.substr(0, m_text.find_first_of("+-*/%)"));
        m_text.remove_prefix(word.size());
        const auto variable = m_variables.find(word);
        // A variable must hold a plain number here; its value is not calculated again.
        return m_node.ParseNumber(variable != m_variables.end() ? variable->second : word);
    }

    std::string_view m_text;
    const Variables& m_variables;
    const Node& m_node;
};

// Replaces each {name}, {arithmetic} and {arithmetic:width}, which fills up with zeros.
std::string Substitute(std::string_view text, const Variables& variables, const Node& node)
{
    const size_t open = text.find('{');
    if (open == text.npos)
        return std::string(text);
    const size_t close = text.find('}', open);
    if (close == text.npos)
        node.Fail("a brace is not closed");

    const std::string_view inside = text.substr(open + 1, close - open - 1);
    std::string value;
    // The whole text is tried as a name first, so a variable such as row-height works alone in
    // braces, though within arithmetic it would be split at the minus.
    if (const auto variable = variables.find(inside); variable != variables.end())
        value = variable->second;
    else
    {
        const size_t colon = inside.find(':');
        // With n at 4, {n+1:2} gives 05. The default width of 1 adds no zeros, and whole results
        // have no decimal point.
        const int width = colon == inside.npos ? 1 : ToInt(node.ParseNumber(inside.substr(colon + 1)));
        value =
            fmt::format("{:0{}.10g}", Arithmetic(inside.substr(0, colon), variables, node).Evaluate(), width);
    }
    // Just the rest of the text is searched again, so braces that came in with a value stay as
    // they are.
    return std::string(text.substr(0, open)) + value + Substitute(text.substr(close + 1), variables, node);
}

// Takes one word off the line. Quotes keep blanks in it, and \n inside them is a line break.
std::string TakeWord(std::string_view& line, const Node& node)
{
    std::string word;
    // Quotes may open and close in the middle of a word: tip="two words" is one word, and the
    // quotes themselves are dropped.
    bool quoted = false;
    for (; !line.empty() && (quoted || line[0] != ' '); line.remove_prefix(1))
    {
        if (line[0] == '"')
            quoted = !quoted;
        else if (quoted && line.starts_with("\\n"))
        {
            word += '\n';
            // The break is two characters in the source; the loop removes the other one.
            line.remove_prefix(1);
        }
        else
            word += line[0];
    }
    if (quoted)
        node.Fail("a quote is not closed");
    return word;
}

void ParseWords(std::string_view line, Node& node)
{
    for (;;)
    {
        // On a line with only blanks left the search finds nothing, and the minimum then removes
        // them all.
        line.remove_prefix(std::min(line.find_first_not_of(' '), line.size()));
        // A comment needs a blank after its sign or nothing at all, so that #ff0000 remains a
        // word.
        if (line.empty() || line == "#" || line.starts_with("# "))
            return;

        // This looks at the line before TakeWord strips the quotes. An equals sign makes an option
        // only when no quote or blank comes before it, so a quoted "a=b" is an argument. For the
        // same reason the position is also valid in the finished word.
        const size_t mark = line.find_first_of("= \"");
        const bool isOption = mark != line.npos && line[mark] == '=';
        const bool isFlag = line[0] == '+';
        const std::string word = TakeWord(line, node);
        // The first word is the keyword, whatever signs it contains.
        if (node.keyword.empty())
            node.keyword = word;
        else if (isOption)
            node.options[word.substr(0, mark)] = word.substr(mark + 1);
        else if (isFlag)
            node.options[word.substr(1)] = "1";
        else
            node.arguments.push_back(word);
    }
}

// Builds the tree in one pass. Nothing is expanded yet, so directives come out as ordinary nodes.
std::vector<Node> Parse(const std::filesystem::path& file)
{
    constexpr size_t kIndent = 4;
    Node root;
    int number = 0;
    for (const std::string& line : Split(ReadSource(file), '\n'))
    {
        Node node;
        node.place = fmt::format("{}:{}", file.string(), ++number);
        ParseWords(line, node);
        // Blank lines and comments yield no keyword. They have been counted already, so the places
        // of later lines stay right.
        if (node.keyword.empty())
            continue;

        Node* parent = &root;
        // Eight blanks lead to the last top-level node and then to its last child. An indent that
        // is no multiple of four ends with a remainder below four and fails, as does one that
        // skips a level.
        for (size_t indent = line.find_first_not_of(' '); indent > 0; indent -= kIndent)
        {
            if (indent < kIndent || parent->children.empty())
                node.Fail("indent by four blanks a level");
            parent = &parent->children.back();
        }
        parent->children.push_back(std::move(node));
    }
    // A member of a local is not moved by a plain return, and the whole tree would be copied.
    return std::move(root.children);
}

// The place is "file:line"; taking the parent path drops the line number along with the file name.
std::filesystem::path FolderOf(const Node& node)
{
    return std::filesystem::path(node.place).parent_path();
}

// Replaces directives with the nodes they stand for, by recursion through Expand. Definitions
// belong to the expander and are shared by a file and all it includes, while variables travel in a
// Scope.
class Expander
{
public:
    std::vector<Node> ExpandFile(const std::filesystem::path& file)
    {
        std::vector<Node> nodes;
        Scope scope;
        Expand(Parse(file), scope, nodes);
        return nodes;
    }

private:
    static constexpr int kMaxDepth = 32;  // of definitions and files in each other

    // Include passes the scope on by reference, so a variable set in an included file remains set
    // after it. Repeat and Call take copies, so what is set inside them ends with them.
    struct Scope
    {
        Variables variables;
        const Node* call = nullptr;  // the line that uses the definition being expanded
    };

    void Expand(const std::vector<Node>& sources, Scope& scope, std::vector<Node>& out)
    {
        for (const Node& source : sources)
        {
            // Stored without filling in variables, since their values are known only at the call.
            // A definition must come before its first use, and a later one with the same name
            // replaces it.
            if (source.keyword == "define")
            {
                m_definitions[source.Argument(0)] = source;
                continue;
            }

            Node node = Instantiate(source, scope);
            // The folder comes from the source line, because the node's own place may be that of a
            // call. An include inside a definition is thus relative to the file that holds the
            // definition.
            if (node.keyword == "include")
                Include(node, FolderOf(source), scope, out);
            else if (node.keyword == "set")
                scope.variables[node.Argument(0)] = node.Argument(1);
            else if (node.keyword == "for")
                Repeat(node, source.children, scope, out);
            else if (node.keyword == "children" && scope.call)
                out.insert(out.end(), scope.call->children.begin(), scope.call->children.end());
            else
            {
                // Children are expanded with the caller's variables before Call runs, so a
                // "children" line in a definition copies finished nodes.
                Expand(source.children, scope, node.children);
                if (m_definitions.contains(node.keyword))
                    Call(node, scope, out);
                else
                    out.push_back(std::move(node));
            }
        }
    }

    // The line without its children, with its variables filled in.
    static Node Instantiate(const Node& source, const Scope& scope)
    {
        Node node;
        // Nodes made by a definition carry the place of the line that used it. With nested
        // definitions that is the outermost call, so errors point there.
        node.place = scope.call ? scope.call->place : source.place;
        node.keyword = source.keyword;
        for (const std::string& argument : source.arguments)
            node.arguments.push_back(Substitute(argument, scope.variables, node));
        for (const auto& option : source.options)
            node.options[option.first] = Substitute(option.second, scope.variables, node);
        return node;
    }

    void Include(const Node& line, const std::filesystem::path& folder, Scope& scope, std::vector<Node>& out)
    {
        // The depth is not restored on failure, because the exception ends the whole reading.
        if (++m_depth > kMaxDepth)
            line.Fail("the file includes itself");
        Expand(Parse(folder / line.Argument(0)), scope, out);
        --m_depth;
    }

    // for NAME 0..3 7 word; an empty item is left out
    void Repeat(const Node& loop, const std::vector<Node>& body, Scope scope, std::vector<Node>& out)
    {
        // All rounds share one scope, so a variable set in one round is still there in the next.
        const auto once = [&](std::string value) {
            scope.variables[loop.Argument(0)] = std::move(value);
            Expand(body, scope, out);
        };
        for (size_t i = 1; i < loop.arguments.size(); ++i)
        {
            const std::string& item = loop.arguments[i];
            // Both ends belong to the range: 0..3 runs four times. When the last is below the
            // first nothing runs, so 0..{n-1} is empty for an n of 0.
            const size_t dots = item.find("..");
            if (dots == item.npos)
            {
                if (!item.empty())
                    once(item);
                continue;
            }
            const int last = ToInt(loop.ParseNumber(item.substr(dots + 2)));
            for (int n = ToInt(loop.ParseNumber(item.substr(0, dots))); n <= last; ++n)
                once(std::to_string(n));
        }
    }

    // A definition's arguments and options become variables; the call's other options go to the first line.
    void Call(Node& call, Scope scope, std::vector<Node>& out)
    {
        const Node& definition = m_definitions.at(call.keyword);
        // The definition's first argument is its own name, so one with three arguments accepts two
        // from the call.
        if (call.arguments.size() >= definition.arguments.size())
            call.Fail("too many arguments");
        // Arguments that the call leaves out become empty texts.
        for (size_t i = 1; i < definition.arguments.size(); ++i)
            scope.variables[definition.arguments[i]] = call.Argument(i - 1, "");
        for (const auto& option : definition.options)
        {
            // Extracting takes the option away from the call, so what remains there at the end is
            // meant for the first line. A default may use the arguments, which are already in the
            // scope.
            const auto given = call.options.extract(option.first);
            scope.variables[option.first] =
                given ? given.mapped() : Substitute(option.second, scope.variables, call);
        }

        // Counts together with the includes, so a mix of both is limited as well.
        if (++m_depth > kMaxDepth)
            call.Fail("the definition uses itself");
        // An index, because adding nodes may move the contents of out.
        const size_t first = out.size();
        scope.call = &call;
        Expand(definition.children, scope, out);
        --m_depth;

        // These are set after the expansion, so they override an option of the same name that the
        // definition gave its first node.
        for (const auto& option : call.options)
            out.at(first).options[option.first] = option.second;
    }

    std::map<std::string, Node> m_definitions;
    int m_depth = 0;
};
}  // namespace

// A new expander for each file keeps definitions and variables from leaking into the next; files
// share them by including a common one.
std::vector<Node> ReadOutline(const std::filesystem::path& file)
{
    return Expander().ExpandFile(file);
}

std::vector<Node> ReadOutlines(const Build& build, std::string_view extension)
{
    std::vector<Node> nodes;
    for (const auto& file : build.Sources(extension))
    {
        for (Node& node : ReadOutline(file))
            nodes.push_back(std::move(node));
    }
    return nodes;
}
