using System.Numerics;
using Engine;

/// <summary>Points at the key of the pad that is to be pressed: by a finger, or by its letter for somebody who plays with keys.</summary>
public sealed class KeyGuide : Component
{
    const float PressSeconds = 1.2f, DepthUnits = 12, DownSeconds = 0.25f, HeldSeconds = 1;

    public Direction way = Direction.Up;

    /// <summary>The key while it is wanted.</summary>
    public Picture? lit;
    public required Box finger, cap, ring;

    /// <summary>The finger stays down for a while.</summary>
    public bool isHeld;

    VirtualController? _pad;
    double _startedAt;

    protected override void Enabled()
    {
        _pad = Game.Scenes.Find<VirtualController>();
        _pad?.SetDirectionalEnforceVisual(way, lit);
        _startedAt = Clock.RealTime;
    }

    protected override void Disabled()
    {
        if (_pad is { IsAlive: true } pad) pad.ClearDirectionalEnforceVisual();
        _pad = null;
    }

    protected override void LateUpdate()
    {
        if (_pad?.KeyOf(way)?.Object.Get<Box>() is not { Object.IsActive: true } key) return;
        Area area = key.AreaOnCanvas;
        bool byFinger = Game.Own<LastHand>().IsFinger, isPressed = _pad.Held == way;
        (cap.Object.IsOn, finger.Object.IsOn) = (!byFinger, byFinger && !isPressed);
        Vector2 middle = area.Middle - new Vector2(CanvasFit.Width, CanvasFit.Height) / 2;
        cap.at = new(new(0.5f, 0.5f), middle);
        double since = Clock.RealTime - _startedAt, turn = isHeld ? PressSeconds + HeldSeconds : PressSeconds;
        float at = (float)(since % turn), down = Math.Min(1, at / DownSeconds) * Math.Min(1, Math.Max(0, (float)turn - at) / DownSeconds);
        if (!byFinger) cap.at = new(new(0.5f, 0.5f), middle - new Vector2(0, DepthUnits * down));
        // Beside the sign on the key, so that it stays in sight.
        finger.at = new(new(0.5f, 0.5f), middle + new Vector2(area.Size.X * 0.3f, -DepthUnits * down));
        ring.Object.IsOn = isHeld && !isPressed;
        ring.at = cap.at;
        if (ring.Object.Get<Image>() is { } glow) glow.tint = glow.tint.WithAlpha(0.8f * down);
        ring.Object.LocalScale = new(0.7f + 0.5f * Math.Min(1, at / (float)turn));
    }
}
