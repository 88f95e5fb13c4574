using System.Numerics;
using Engine;

/// <summary>
/// Knows what the player does with a finger or the mouse. A hand that steers the hero on the screen itself may press
/// where a button has just come.
/// </summary>
public sealed class PointingHand
{
    /// <summary>A hand that hasn't steered for so long is free to press buttons.</summary>
    const float FreeSeconds = 2;

    readonly Clock _clock = Game.Current.Clock;
    double _steeredAt = double.NegativeInfinity,
        _keysSteeredAt = double.NegativeInfinity,
        _thumbAt = double.NegativeInfinity,
        _clickedAt = double.NegativeInfinity;

    public PointingHand()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += Press;
        VirtualController.OnVirtualMoveStart += _ => _steeredAt = _thumbAt = _clock.RealTime;
        Game.Of<PlayerInputAction>().Move.Began += _ => _keysSteeredAt = _clock.RealTime;
    }

    /// <summary>Where and when a finger or the mouse has pressed last; null before.</summary>
    public (Vector2 Place, double At)? Touch { get; private set; }

    /// <summary>
    /// Whether a thumb that steers on the screen itself has rested. It presses on in the same place, however slowly,
    /// and a button may lie there now.
    /// </summary>
    public bool HasThumbRested(float inSeconds = 0) => _clock.IsRealOver(_thumbAt + FreeSeconds - inSeconds);

    /// <summary>
    /// Whether a click was meant: by a player who steers with keys, and doesn't strike with the mouse, too.
    /// </summary>
    public bool HasClicked(double stillSince) =>
        _clickedAt > stillSince && _keysSteeredAt > _steeredAt && _clock.IsRealOver(_steeredAt + FreeSeconds);

    void Press(int pointer, Vector2 place)
    {
        double now = _clock.RealTime;
        Touch = (place, now);
        if (!HasThumbRested())
            _thumbAt = now;
        if (pointer == InputEvent.Mouse)
            _clickedAt = now;
    }
}
