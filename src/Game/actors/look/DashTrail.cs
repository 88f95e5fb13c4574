/*
 * Compares the owner's state in each late update with the one before: a new dash raises dust, and
 * the distance covered since the last ghost decides when Leave takes another from the pool, fades
 * it and returns it.
 */
using System.Numerics;
using Engine;

/// <summary>Leaves fading pictures of its owner behind while it dashes, and dust where it sets out.</summary>
public sealed class DashTrail : Component
{
    const float CellsBetween = 0.4f,
        FadeSeconds = 0.3f;

    public required Template ghost,
        dust;

    Vector2 _last;
    bool _isDashing;

    Character Owner => field ??= Object.Need<Character>();
    Figure Seen => field ??= Owner.ChildTransform.Need<Figure>();

    protected override void LateUpdate()
    {
        bool isDashing = Owner.CurrentState == CharacterState.Dash;
        if (isDashing && !_isDashing)
            Pool.Get(dust, Object.Position);
        // The first frame of a dash is due at any distance, since _last may still hold a place
        // from the dash before.
        bool isDue = isDashing && (!_isDashing || Vector2.Distance(_last, Object.Position) >= CellsBetween);
        _isDashing = isDashing;
        if (!isDue)
            return;
        _last = Object.Position;
        Leave();
    }

    void Leave()
    {
        Figure left = Ghost.Of(Seen, ghost, Seen.Object.Position);
        Game.Tweens.Run(left.Object, FadeSeconds, part => Ghost.Show(left, 1 - part))
            .OnCompleted(() => Pool.Return(left.Object));
    }
}
