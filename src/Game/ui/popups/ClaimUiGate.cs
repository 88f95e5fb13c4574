using Engine;

/// <summary>Keeps a tap that falls on an opening reward list from claiming twice.</summary>
public static class ClaimUiGate
{
    const float BusyWindowSeconds = 0.4f;

    public static bool IsBusy =>
        UIManager.Instance.IsTransitioning
        || !Game.Current.Clock.IsRealOver(Game.Find<Busy>()?.Until ?? double.NegativeInfinity);

    /// <param name="afterSeconds">Until it opens.</param>
    public static void NotifyRewardPopupShown(float afterSeconds = 0) =>
        Game.Current.Add(new Busy(Game.Current.Clock.RealTime + afterSeconds + BusyWindowSeconds));

    sealed record Busy(double Until);
}
