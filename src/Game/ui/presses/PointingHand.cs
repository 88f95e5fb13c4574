using System.Numerics;
using Engine;

/// <summary>
/// Knows what the player does with a finger or the mouse. A player who steers the hero by touching the screen may press
/// a button that has just appeared there without meaning it.
/// </summary>
public sealed class PointingHand
{
    /// <summary>When a hand hasn't steered for so long, its presses are meant for buttons.</summary>
    const float FreeSeconds = 2;

    readonly Clock _clock = Game.Current.Clock;

    /// <summary>When the hero was last steered on the screen itself, and by keys.</summary>
    double _steeredAt = double.NegativeInfinity,
        _keysSteeredAt = double.NegativeInfinity;

    /// <summary>When a thumb that steers has last pressed the screen anywhere.</summary>
    double _thumbAt = double.NegativeInfinity;
    double _clickedAt = double.NegativeInfinity;

    public PointingHand()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += Press;
        VirtualController.OnVirtualMoveStart += _ => _steeredAt = _thumbAt = _clock.RealTime;
        Game.Of<PlayerInputAction>().Pressed += () => _keysSteeredAt = _clock.RealTime;
    }

    /// <summary>Where and when a finger or the mouse has pressed last; null before.</summary>
    public (Vector2 Place, double At)? Touch { get; private set; }

    /// <summary>
    /// Whether a thumb that steers by touching the screen has rested. Until then its presses, however slow, aren't
    /// meant for a button that lies there now.
    /// </summary>
    public bool HasThumbRested(float inSeconds = 0) => _clock.IsRealOver(_thumbAt + FreeSeconds - inSeconds);

    /// <summary>
    /// Whether the player has clicked since then and meant it. That is so when he steers by keys, and doesn't use the
    /// mouse to steer or strike.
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
