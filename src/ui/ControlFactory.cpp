/*
 * Turns the type number of a control into a new object of the matching class, which the caller
 * owns through the returned pointer.
 */
#include "ui/ControlFactory.h"

#include "ui/J8UIButton.h"
#include "ui/J8UIClipArea.h"
#include "ui/J8UIEdit.h"
#include "ui/J8UIIcon.h"
#include "ui/J8UIImage.h"
#include "ui/J8UIList.h"
#include "ui/J8UIProgress.h"
#include "ui/J8UIScrollBar.h"
#include "ui/J8UIStatic.h"
#include "ui/J8UIString.h"
#include "ui/J8UITrackBar.h"
#include "ui/J8UITree.h"
#include "ui/J8UIWebView.h"

UIPtr<CJ8UIBase> CreateControl(UIType type)
{
    switch (type)
    {
    case UIType::Base: return MakeUI<CJ8UIBase>();
    case UIType::Button: return MakeUI<CJ8UIButton>();
    case UIType::Static: return MakeUI<CJ8UIStatic>();
    case UIType::Progress: return MakeUI<J8UIProgress>();
    case UIType::Image: return MakeUI<CJ8UIImage>();
    case UIType::ScrollBar: return MakeUI<CJ8UIScrollBar>();
    case UIType::String: return MakeUI<CJ8UIString>();
    case UIType::TrackBar: return MakeUI<CJ8UITrackBar>();
    case UIType::Edit: return MakeUI<CJ8UIEdit>();
    case UIType::Icon: return MakeUI<CJ8UIIcon>();
    case UIType::ClipArea: return MakeUI<CJ8UIClipArea>();
    case UIType::List: return MakeUI<CJ8UIList>();
    case UIType::WebView: return MakeUI<CJ8UIWebView>();
    case UIType::Tree: return MakeUI<CJ8UITree>();
    // A UIType can hold a number that has no enumerator, so callers must check for null. The
    // default also keeps compilers quiet about an enumerator without a case: a new class of
    // control has to be added here by hand.
    default: return nullptr;
    }
}
