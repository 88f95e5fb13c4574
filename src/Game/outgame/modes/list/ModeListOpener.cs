using System.Collections;
using Engine;

/// <summary>Opens the list of special modes, also after a popup that was opened from it has closed.</summary>
public sealed class ModeListOpener : Component
{
    const float LongestWaitSeconds = 5;

    Routine? _opening;

    /// <summary>The player has just played a raid, so the next opening also leads to the raid's popup.</summary>
    bool _comesFromRaid;

    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    /// <summary>False once the game ends, which may happen during a wait.</summary>
    static bool AreScreensThere => !Game.Current.Application.IsQuitting;
    static bool IsStackBusy => UIManager.Instance.IsTransitioning;

    public void Open()
    {
        BorderBlockadeService.Instance.WarmupOverview();
        // A player who opened the raid directly from the camp hasn't seen the list, and shouldn't have to close it.
        if (!_comesFromRaid || Hub.FindPopup<BorderBlockadePopup>() is not { IsFromCamp: true })
            Popups.Open<EventModePopupUI>();
        if (_comesFromRaid)
            OpenRaid();
        _comesFromRaid = false;
    }

    public void Restore()
    {
        _opening?.Stop();
        _opening = Run(Co_Restore());
    }

    /// <summary>Called after a raid: the next <see cref="Open"/> also opens the raid's own popup.</summary>
    public void RestoreRaid() => _comesFromRaid = true;

    /// <summary>Lets an opening that is under way go on, rather than beginning another one.</summary>
    public void OpenRaid()
    {
        BorderBlockadeService.Instance.WarmupOverview();
        if (_opening is null or { HasEnded: true })
            _opening = Run(Co_OpenRaid());
    }

    static IEnumerator Co_Restore()
    {
        yield return Wait.While(() => IsStackBusy);
        // The list may still be open below the popup that was closed. Then this changes nothing.
        if (AreScreensThere)
            Popups.Open<EventModePopupUI>();
    }

    static IEnumerator Co_OpenRaid()
    {
        yield return Wait.While(() => IsStackBusy);
        if (Hub.FindPopup<EventModePopupUI>() is { IsOpen: true } list)
            list.controller.ShowChallengeTab();
        yield return Wait.While(
            () => IsStackBusy || !BorderBlockadeService.Instance.HasUsableCachedOverview(allowStale: true),
            LongestWaitSeconds
        );
        // The player may have gone into a run meanwhile.
        if (!AreScreensThere || SaveLoadDataManager.Instance.CurrentStage != StageType.Camp)
            yield break;
        if (ModeUnlocks.IsOpen(GameModeType.BorderBlockade) && BorderBlockadeService.Instance.CurrentSeason is not null)
            Popups.Open<BorderBlockadePopup>();
        // The list says what is missing.
        else
            Popups.Open<EventModePopupUI>().controller.ShowChallengeTab();
    }
}
