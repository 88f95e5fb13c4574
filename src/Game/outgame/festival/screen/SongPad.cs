using System.Numerics;
using Engine;

/// <summary>
/// One of the four pads that a player can touch to strike a lane. It lights up for presses and hits, even if the player
/// has hidden the button that is drawn over it.
/// </summary>
public sealed class SongPad : Component
{
    const double FlashSeconds = 0.24,
        PressSeconds = 0.1;

    public required Image held,
        rim;
    public required Text sign;
    public string letter = "";

    double _pressedAt = double.NegativeInfinity,
        _hitAt = double.NegativeInfinity;
    Color _color;

    /// <summary>Whether the pad was pressed or hit a moment ago.</summary>
    public bool IsLit => Math.Max(_pressedAt + PressSeconds, _hitAt + FlashSeconds) > Clock.RealTime;

    public void Press() => _pressedAt = Clock.RealTime;

    public void Hit(Color color)
    {
        _hitAt = Clock.RealTime;
        _color = color;
    }

    /// <param name="takesPresses">False when no press counts now.</param>
    public void Show(MoonCollectSession session, MoonCollectDirection lane, bool isSeen, bool takesPresses)
    {
        Object.IsOn = isSeen;
        session.SetAttackArea(
            lane,
            isSeen && takesPresses ? Object.Need<Box>().AreaOnCanvas : default,
            Matrix3x2.Identity
        );
    }

    protected override void Created() => sign.Value = letter;

    protected override void Update()
    {
        held.tint = Color.White.WithAlpha(Left(_pressedAt, PressSeconds) > 0 ? 0.85f : 0);
        rim.tint = _color.WithAlpha(_color.A * Left(_hitAt, FlashSeconds));
    }

    float Left(double since, double seconds) => 1 - (float)Math.Clamp((Clock.RealTime - since) / seconds, 0, 1);
}
