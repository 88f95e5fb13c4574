using Engine;

/// <summary>
/// Whoever still walks or strikes as a popup comes means nothing on it. One that he hasn't called himself hears him as
/// soon as it lies still and his hands have rested for a moment.
/// </summary>
public sealed class RestingHands
{
    const float RestSeconds = 0.5f,
        LongestSeconds = 2;

    readonly Clock _clock = Game.Current.Clock;
    double _pressedAt = double.NegativeInfinity,
        _steeredAt = double.NegativeInfinity,
        _calledAt = double.NegativeInfinity;

    public RestingHands()
    {
        if (Game.Find<Input>() is not { } input)
            return;
        input.PointerDown += (_, _) => Press();
        input.KeyPressed += _ => Press();
        VirtualController.OnVirtualMoveStart += _ => _steeredAt = _clock.RealTime;
        Game.Find<PlayerInputAction>()?.Move.Began += _ => _steeredAt = _clock.RealTime;
    }

    /// <summary>Since what he sees lies still. Whoever presses on for long means it after all.</summary>
    public bool HaveRested(double stillSince) =>
        _clock.IsRealOver(_pressedAt + RestSeconds) || _clock.IsRealOver(stillSince + LongestSeconds);

    /// <summary>
    /// Whatever opens now has been asked for, by a press that was none of the hero's steps and blows.
    /// </summary>
    public bool HaveCalled => _calledAt > _steeredAt && !_clock.IsRealOver(_calledAt + RestSeconds);

    /// <summary>The hero touches something that may open a popup.</summary>
    public void Call() => _calledAt = _clock.RealTime;

    void Press() => _pressedAt = _calledAt = _clock.RealTime;
}
