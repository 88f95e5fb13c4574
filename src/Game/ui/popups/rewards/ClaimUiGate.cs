using Engine;

/// <summary>Ignores a second tap on a claim button while the list of rewards is opening.</summary>
public static class ClaimUiGate
{
    const float BusyWindowSeconds = 0.4f;

    public static bool IsBusy =>
        UIManager.Instance.IsTransitioning
        || !Game.Current.Clock.IsRealOver(Game.Find<Busy>()?.Until ?? double.NegativeInfinity);

    /// <param name="afterSeconds">How long it takes until the list opens.</param>
    public static void NotifyRewardPopupShown(float afterSeconds = 0) =>
        Game.Current.Add(new Busy(Game.Current.Clock.RealTime + afterSeconds + BusyWindowSeconds));

    sealed record Busy(double Until);
}
