using Audio.SFX;

public sealed partial class PopupCanvasManager
{
    public void OpenRankingPopup()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        Popups.Open<LeaderboardPopupUI>();
    }

    /// <param name="category">A board, by its name in <see cref="LeaderboardService"/>.</param>
    public void OpenRankingPopup(string category)
    {
        Popups.Get<LeaderboardPopupUI>().RequestOpenCategory(category);
        OpenRankingPopup();
    }
}
