using Engine;

/// <summary>Leads from the page of the moon festival to its songs.</summary>
public sealed class MoonFestivalLink : GenericEventModeLink
{
    public override string? LockedBy =>
        MoonFesModeManager.Instance.Settings.songs.Any(MoonFestivalRules.IsSongUnlocked)
            ? null
            : MoonFestivalRules.UnlockText;

    protected override bool TryOpenEntry(EventModePopupUI list)
    {
        if (list.Object.Need<MoonFestivalPopupController>() is not { Status.active: true } festival)
            return false;
        // A player who turns back from the songs finds the festival's window in the list.
        list.controller.ShowChallengeTab();
        festival.OpenEntryFromCamp();
        return true;
    }
}
