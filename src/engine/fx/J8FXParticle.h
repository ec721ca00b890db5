#pragma once

#include "engine/fx/FXQuad.h"

// One particle of an emitter, which decides when it lives and how it looks.
struct CJ8FXParticle
{
    // A negative acceleration brings it to a stop, and never turns it round.
    void Launch(const Vector3& direction, float speed, float speedChange, float scale)
    {
        velocity = direction * speed * scale;
        acceleration = direction * speedChange;
        speedFraction = speed != 0 || speedChange > 0 ? 1 : 0;
        fractionRate = speed != 0 ? speedChange / speed : 0;
    }

    Vector3 Position() const
    {
        Vector3 position =
            start + (spinAngle == 0 ? offset : offset * Matrix44::RotationAxis(axis, spinAngle));
        position.y -= fallDistance;
        return position;
    }

    void Advance(float seconds, float spinSpeed, float gravity)
    {
        offset += velocity * seconds;
        if (speedFraction > 0)
        {
            speedFraction += fractionRate * seconds;
            velocity = speedFraction > 0 ? velocity + acceleration * seconds : Vector3{};
        }
        spinAngle += spinSpeed * seconds;
        fallSpeed += gravity * seconds;
        fallDistance += fallSpeed * seconds;
        age += seconds;
    }

    float life = 0;
    float age = 0;
    float size = 0;

    Vector3 start;   // in the world
    Vector3 offset;  // from the start, before the spin
    Vector3 axis{0, 0, 1};
    float spinAngle = 0;

    Vector3 velocity;
    Vector3 acceleration;
    float speedFraction = 1;  // what is left of the speed at launch
    float fractionRate = 0;
    float fallSpeed = 0;
    float fallDistance = 0;

    // As of the last tick.
    Vector3 shownPosition;
    Color shownColor = 0;
    FXQuad quad;
};
