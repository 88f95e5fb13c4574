/// <summary>The fight that the player has chosen on the wall.</summary>
/// <param name="Season">Null while there is none.</param>
/// <param name="IsPractice">It costs nothing and counts nowhere.</param>
public readonly record struct RaidWish(
    BorderBlockadeSeasonStatus? Season,
    List<BorderBlockadeService.PartyMember> Party,
    BorderBlockadeDifficulty Difficulty,
    bool IsPractice
)
{
    /// <summary>Names it in the telemetry.</summary>
    public string EntryId =>
        BorderBlockadeEntryTelemetry.BuildEntryId(Season?.clientConfigId, Season?.eventId, Difficulty, IsPractice);
}
