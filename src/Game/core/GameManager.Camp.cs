/// <summary>The ways into the camp, and through it.</summary>
public partial class GameManager
{
    public CampHub Camp => field ??= new(this);
    public CampWaking Waking => field ??= new(this);
    public CampReturn Home => field ??= new(this);
    public CampBlessings CampBlessings => field ??= new(this);

    /// <summary>Straight into the lobby. What a special mode has left behind there is put back in any case.</summary>
    /// <param name="restoreHubPreparation">Something should have been left behind.</param>
    /// <param name="suppressDailyGiftAutoOpen">Nothing opens by itself on this arrival.</param>
    /// <param name="restoreEventModePopup">The list of modes is open when the camp is seen.</param>
    public void ReturnToCamp(
        bool restoreHubPreparation,
        bool suppressDailyGiftAutoOpen,
        Action? onCampEntered = null,
        bool restoreEventModePopup = false
    ) => Home.Return(restoreHubPreparation, suppressDailyGiftAutoOpen, onCampEntered, restoreEventModePopup);

    public void RestartRun(int startFloor) => Home.RestartRun(startFloor);

    public void ProceedCampToLobby() => Camp.ProceedToLobby();

    public bool ShouldUnlockKarmaShopPortal() => Waking.OpensPortal;
}
