using System.Collections;
using Engine;

/// <summary>The way to the list of special modes, and back to it from whatever was opened there.</summary>
public sealed class ModeListOpener : Component
{
    const float LongestWaitSeconds = 5;

    Routine? _opening;
    bool _comesFromRaid;

    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    /// <summary>False once the game ends, which may happen during a wait.</summary>
    static bool AreScreensThere => !Game.Current.Application.IsQuitting;
    static bool IsStackBusy => UIManager.Instance.IsTransitioning;

    public void Open()
    {
        BorderBlockadeService.Instance.WarmupOverview();
        // A player who went to the border from the camp hasn't seen the list, and shouldn't have to close it.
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

    /// <summary>After a raid, the list opens together with the raid's own popup.</summary>
    public void RestoreRaid() => _comesFromRaid = true;

    /// <summary>An opening that is on its way goes on.</summary>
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
