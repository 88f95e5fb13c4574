/*
 * Moves a spirit smoothly beside the hero and shows the state it is told. Bind must come first, as
 * without a living hero it stays where it is. Each LateUpdate glides the side towards the hero's
 * facing, works out the wanted place and lets Follow close the gap. ActiveLastJudgmentEffect binds
 * it, snaps it on entering a room and sets its picture.
 */
using System.Numerics;
using Engine;

/// <summary>A spirit that flutters beside the hero. Its picture shows whether it can still block a hit.</summary>
public sealed class WillOfGuardianAuraView : Component
{
    public required Sprite spriteRenderer;

    /// <summary>One picture for each <see cref="AuraVisualState"/>.</summary>
    public required Picture[] stateSprites;

    public float hoverDistance = 0.95f,
        hoverHeight = 0.38f;
    public float followSmoothTime = 0.22f,
        maxFollowSpeed = 9;
    public float flutterRadius = 0.14f,
        flutterSpeed = 0.85f;
    public float bobAmplitude = 0.06f,
        bobSpeed = 1.6f;
    public float sideChangeSmooth = 3.2f;

    Player? _player;
    Vector2 _followVelocity;
    /// <summary>
    /// Glides between -1 and 1 and scales the sideways distance, so the spirit passes over the hero
    /// when he turns instead of jumping.
    /// </summary>
    float _sideSign = -1,
        _noiseSeed;

    /// <summary>
    /// The numbers are indexes into stateSprites, so the pictures must be in this order.
    /// </summary>
    public enum AuraVisualState
    {
        GuardReady = 0,
        GuardSpent = 1,
        Duel = 2,
    }

    public void Bind(Player player)
    {
        (_player, _noiseSeed) = (player, Game.Of<IChance>().Part() * 100);
        // The seed has to be set by now, since the place beside the hero depends on it.
        SnapToFollowTarget();
    }

    public void Unbind() => (_player, _followVelocity) = (null, default);

    public void SnapToFollowTarget()
    {
        if (_player is not { IsAlive: true } hero)
            return;
        (_sideSign, _followVelocity) = (SideOf(hero), default);
        Object.Position = PlaceBeside(hero);
    }

    public void SetVisualState(AuraVisualState state) => spriteRenderer.picture = stateSprites[(int)state];

    protected override void LateUpdate()
    {
        if (_player is not { IsAlive: true } hero)
            return;
        float seconds = Clock.Delta,
            step = sideChangeSmooth * seconds;
        // The clamp stops it exactly at the goal. At 3.2 a second, going from -1 to 1 takes about
        // 0.6 seconds.
        _sideSign += Math.Clamp(SideOf(hero) - _sideSign, -step, step);
        Object.Position = Follow(Object.Position, PlaceBeside(hero), seconds);
        spriteRenderer.mirror = hero.Object.Position.X < Object.Position.X;
    }

    /// <summary>
    /// A spirit that is used again must be bound anew and doesn't chase its former hero.
    /// </summary>
    protected override void Disabled() => Unbind();

    static float SideOf(Player hero) => hero.ChildTransform.LocalScale.X < 0 ? -1 : 1;

    Vector2 PlaceBeside(Player hero)
    {
        float now = (float)Clock.Time;
        // The doubled seed keeps the two axes from moving in step. With the default values the
        // height stays between 0.18 and 0.58 above the hero.
        Vector2 flutter =
            flutterRadius
            * new Vector2(Wander(now * flutterSpeed + _noiseSeed), Wander(now * flutterSpeed + 2 * _noiseSeed));
        return hero.Object.Position
            + flutter
            + new Vector2(
                _sideSign * hoverDistance,
                hoverHeight + bobAmplitude * MathF.Sin(now * bobSpeed + _noiseSeed)
            );
    }

    /// <summary>A smooth, seemingly random movement between -1 and 1.</summary>
    static float Wander(float at) =>
        (MathF.Sin(at * 2.1f) + MathF.Sin(at * 3.7f + 1.3f) + MathF.Sin(at * 5.3f + 4.1f)) / 3;

    /// <summary>Moves towards the goal like a spring that doesn't swing past it.</summary>
    Vector2 Follow(Vector2 from, Vector2 to, float seconds)
    {
        // The smooth time is a divisor and must be above 0. By default the gap is cut to 9 * 0.22
        // = 1.98, which limits the speed when the hero is far off.
        float pull = 2 / followSmoothTime,
            farthest = maxFollowSpeed * followSmoothTime;
        Vector2 behind = from - to;
        if (behind.Length() > farthest)
            behind *= farthest / behind.Length();
        Vector2 goal = from - behind,
            swing = (_followVelocity + pull * behind) * seconds;
        float left = MathF.Exp(-pull * seconds);
        // Needs the swing made from the old velocity, so it can't move up. In a step of 0 seconds
        // velocity and place stay unchanged.
        _followVelocity = (_followVelocity - pull * swing) * left;
        return goal + (behind + swing) * left;
    }
}
