using System.Numerics;
using Engine;

/// <summary>Leaves fading pictures of its owner behind while it dashes, and dust where it sets out.</summary>
public sealed class DashTrail : Component
{
    const float CellsBetween = 0.4f,
        FadeSeconds = 0.3f,
        Strength = 0.4f,
        Glow = 0.8f;
    static readonly Color _light = new(0.45f, 0.9f, 1);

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
        bool isDue = isDashing && (!_isDashing || Vector2.Distance(_last, Object.Position) >= CellsBetween);
        _isDashing = isDashing;
        if (!isDue)
            return;
        _last = Object.Position;
        Leave();
    }

    void Leave()
    {
        SceneObject left = Pool.Get(ghost, Seen.Object.Position);
        var copy = left.Need<Figure>();
        left.LocalScale = Seen.Object.LocalScale;
        copy.picture = Seen.picture;
        copy.Pose = Seen.Pose;
        copy.order = Seen.order - 1;
        copy.flash = Glow;
        copy.flashColor = _light;
        Game.Tweens.Run(left, FadeSeconds, part => copy.tint = Color.White.WithAlpha(Strength * (1 - part)));
    }
}
