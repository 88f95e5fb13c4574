using Engine;

/// <summary>
/// Knows whether a press only goes on with the hero's blows: it came so quickly that the player can't have seen yet
/// what the last one did.
/// </summary>
public sealed class HeroBlows
{
    /// <summary>From so many seconds after the last blow on, no press goes on with the blows.</summary>
    const float MostSeconds = 2;

    /// <summary>
    /// A hand that strikes in a rhythm notices only after two or three presses that its foe has stepped aside.
    /// </summary>
    const float MetSeconds = 0.9f;

    readonly Clock _clock = Game.Current.Clock;
    readonly RestingHands _hands = Game.Own<RestingHands>();
    double _struckAt = double.NegativeInfinity,
        _foughtAt = double.NegativeInfinity;

    /// <summary>Whether a press now would only be one more blow, also when nobody is left to be struck.</summary>
    public bool IsStillStriking => GoesOn(_struckAt) && !_hands.HaveRestedFor(0);

    /// <summary>
    /// Whether the foe whom the last blow has hit can only just have moved. After a longer pause the player has seen
    /// that it is gone, however slowly he strikes.
    /// </summary>
    public bool HaveJustMet =>
        IsStillFighting && _hands.Pause < GoneFoes.HandSeconds && !_clock.IsRealOver(_foughtAt + MetSeconds);

    /// <summary>Whether the blows at a foe still go on, whatever stands there now.</summary>
    public bool IsStillFighting => GoesOn(_foughtAt);

    /// <summary>Call it when the hero strikes, which may be only when the press is let go.</summary>
    public void Strike(bool atFoe = false)
    {
        _hands.KeepBusy();
        _struckAt = _clock.RealTime;
        if (atFoe)
            _foughtAt = _struckAt;
    }

    bool GoesOn(double since) => !_hands.HavePausedSince(since) && !_clock.IsRealOver(since + MostSeconds);
}
