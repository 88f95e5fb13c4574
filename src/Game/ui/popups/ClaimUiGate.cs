using Engine;

/// <summary>Keeps a tap that falls on an opening reward list from claiming twice.</summary>
public static class ClaimUiGate
{
    const float BusyWindowSeconds = 0.4f;

    public static bool IsBusy =>
        Game.Find<Busy>() is { } busy && !Game.Current.Clock.IsRealOver(busy.Until) || UIManager.Instance is { IsTransitioning: true };

    public static void NotifyRewardPopupShown() => Game.Current.Add(new Busy(Game.Current.Clock.RealTime + BusyWindowSeconds));

    sealed record Busy(double Until);
}
