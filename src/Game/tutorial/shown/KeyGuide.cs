using System.Numerics;
using Engine;

/// <summary>
/// Shows which way to steer. Players who touch the screen see a finger on that key of the pad, players with a keyboard
/// see the letter of the key beside the hero, and players with a mouse see the finger on the cell to click.
/// </summary>
public sealed class KeyGuide : Component
{
    const float PressSeconds = 1.2f,
        DepthUnits = 12,
        AsidePart = 0.3f,
        DownSeconds = 0.25f,
        HeldSeconds = 1,
        RingAlpha = 0.8f,
        RingScale = 0.7f,
        RingGrowth = 0.5f;

    /// <summary>
    /// How far from the hero the finger points. His head reaches into the next cell, which must stay in sight.
    /// </summary>
    const float CellsAway = 1.5f;

    /// <summary>
    /// Where the letter stands, in cells from the hero: beside him, since his goals lie above and below.
    /// </summary>
    static readonly Vector2 _besideHero = new(1.2f, 0.4f);

    /// <summary>
    /// How far the finger that points above the hero is turned, in degrees: its hand comes from the side, or it would
    /// lie on his face.
    /// </summary>
    const float TurnedAside = 80;

    public Direction way = Direction.Up;

    /// <summary>The key of the pad while it is to be pressed.</summary>
    public Picture? lit;
    public required Box finger,
        cap,
        ring;

    /// <summary>Whether the key is to be held, so that the finger stays down for a while.</summary>
    public bool isHeld;

    VirtualController? _pad;
    double _startedAt;
    bool _isLit;

    protected override void Enabled()
    {
        _pad = Game.Scenes.Find<VirtualController>();
        _startedAt = Clock.RealTime;
    }

    protected override void Disabled()
    {
        Light(false);
        _pad = null;
        // Next time a picture may come before they have found their places.
        cap.Object.IsOn = finger.Object.IsOn = ring.Object.IsOn = false;
    }

    protected override void LateUpdate()
    {
        Hand hand = Game.Own<LastHand>().Now;
        bool byKeys = hand == Hand.Keys;
        Light(hand == Hand.Finger);
        if (PlaceFor(hand) is not { } place)
            return;
        Vector2 middle = place.Middle - CanvasFit.Middle;
        bool isPressed = _pad?.Held == way;
        (cap.Object.IsOn, finger.Object.IsOn) = (byKeys, !byKeys && !isPressed);
        // The finger goes down and up in each round: `at` is the time in the round, `down` its depth from 0 to 1.
        float turn = isHeld ? PressSeconds + HeldSeconds : PressSeconds,
            at = (float)((Clock.RealTime - _startedAt) % turn),
            down = Math.Min(1, at / DownSeconds) * Math.Min(1, (turn - at) / DownSeconds);
        cap.at = new(new(0.5f, 0.5f), middle - new Vector2(0, DepthUnits * down));
        // Beside the sign on the key, so that it stays in sight.
        finger.at = new(new(0.5f, 0.5f), middle + new Vector2(AsidePart * place.Size.X, -DepthUnits * down));
        finger.Object.LocalAngle = hand != Hand.Finger && way == Direction.Up ? TurnedAside * FreeSide : 0;
        ring.Object.IsOn = isHeld && !isPressed;
        ring.at = new(new(0.5f, 0.5f), middle);
        Image glow = ring.Object.Need<Image>();
        glow.tint = glow.tint.WithAlpha(RingAlpha * down);
        ring.Object.LocalScale = new(RingScale + RingGrowth * at / turn);
    }

    /// <summary>
    /// The key of the pad, or a point near the hero. Null as long as there is nothing to point at.
    /// </summary>
    Area? PlaceFor(Hand hand)
    {
        if (hand == Hand.Finger)
            return _pad?.KeyOf(way)?.Object.Need<Box>() is { Object.IsActive: true } key ? key.AreaOnCanvas : null;
        if (GameManager.Instance.ActivePlayer is not { } hero)
            return null;
        Camera camera = Game.Drawing.Camera!; // Where there is a hero, there is a camera.
        Vector3 next = BlessingCardinalDirection.DirectionToVector3(way);
        Vector2 cells =
            hand == Hand.Keys ? _besideHero * new Vector2(FreeSide, 1) : CellsAway * new Vector2(next.X, next.Y);
        return new(camera.ToCanvas(hero.Object.Position + cells), Vector2.Zero);
    }

    /// <summary>1 for the right side of the hero, -1 for the left one when he speaks on the right.</summary>
    static int FreeSide =>
        WorldSpaceCanvasRoot.InstanceOrNone?.CurrentSpeechBubble is { IsOpen: true, Side: > 0 } ? -1 : 1;

    /// <summary>
    /// Lights the key of the pad. That also shows the pad, so it is only done for players who use it.
    /// </summary>
    void Light(bool isLit)
    {
        if (isLit == _isLit || _pad is not { IsAlive: true } pad)
            return;
        _isLit = isLit;
        if (isLit)
            pad.SetDirectionalEnforceVisual(way, lit);
        else
            pad.ClearDirectionalEnforceVisual();
    }
}
