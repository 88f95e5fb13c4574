using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Leads from the settings to the developer panel, after a long press there. The settings close first. If anything else
/// opens meanwhile, the developer has gone elsewhere, and the panel stays closed.
/// </summary>
static class WayFromSettings
{
    const float MostSeconds = 5;

    public static IEnumerator Co_Go(CheatManager panel, SettingsPopupUI settings)
    {
        Clock clock = panel.Clock;
        double end = clock.RealTime + MostSeconds;
        SceneObject? scene = panel.Game.Scenes.Active;
        UIManager popups = UIManager.Instance;
        yield return null;
        while (IsCurrent() && popups.IsTransitioning)
            yield return null;
        if (!IsCurrent() || popups.CurrentOpenPopup != settings)
            yield break;
        settings.Close();
        while (IsCurrent() && (popups.IsTransitioning || popups.CurrentOpenPopup == settings))
            yield return null;
        if (!IsCurrent() || popups.CurrentOpenPopup is not null || settings.Object.IsActive)
            yield break;
        popups.RefreshPopupPause();
        panel.OpenCheatHub();
        Sfx.Play(SfxId.UI_PopupSmallOpen);

        bool IsCurrent() =>
            !clock.IsRealOver(end)
            && CheatSettings.EnableCheatMenu
            && !CheatManager.IsAnyPanelOpen
            && scene == panel.Game.Scenes.Active;
    }
}
