using Engine;

/// <summary>From the page of the moon festival to its songs.</summary>
public sealed class MoonFestivalLink : GenericEventModeLink
{
    public override string? LockedBy =>
        Game.Of<Content>()
            .All<MoonCollectSettings>()
            .Any(static settings => settings.songs.Any(MoonFestivalRules.IsSongUnlocked))
            ? null
            : MoonFestivalRules.UnlockText;

    protected override bool TryOpenEntry(EventModePopupUI list)
    {
        if (list.Object.Get<MoonFestivalPopupController>() is not { Status.active: true } festival)
            return false;
        // Who comes back from there finds its window.
        list.controller.ShowChallengeTab();
        festival.OpenEntryFromCamp();
        return true;
    }
}
