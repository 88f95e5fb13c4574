using Engine;

/// <summary>
/// The door in the camp that leads to the border's rewards. It is there as long as there is a season.
/// </summary>
static class RaidGuest
{
    public static void Show(BorderBlockadeGetActiveEventsResponse? overview) =>
        Game.Own<CampGuestList>().Set(CampGuest.Kind.Raid, overview?.seasons is [var season, ..] ? [Of(season)] : []);

    static CampGuest Of(BorderBlockadeSeasonStatus season) =>
        new(
            CampGuest.Kind.Raid,
            Game.Of<Texts>().Get("camp.raid"),
            Game.Of<Content>().Get<Picture>("icons/raid-coin"),
            season.endsAtUtcMs,
            BorderBlockadePopupController.OpenCalamityRewardPopup
        )
        {
            HasNews = RaidBonuses.AreWaiting(season),
            Ended = static () => BorderBlockadeService.Instance.RefreshOverviewAfterBoundary(),
        };
}
