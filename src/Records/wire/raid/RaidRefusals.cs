/// <summary>
/// Why a fight of the raid can't begin. The player reads the text "refused." + the code, where there is one.
/// </summary>
public static class RaidRefusals
{
    // Said by the server.
    public const string NoSeason = "BORDER_BLOCKADE_EVENT_NOT_ACTIVE",
        StageLocked = "BORDER_BLOCKADE_STAGE_4_LOCKED",
        DifficultyLocked = "BORDER_BLOCKADE_DIFFICULTY_LOCKED",
        NoKey = "NOT_ENOUGH_DIMENSION_KEY",
        NoParty = "ERR_PARTY_REQUIRED",
        AlreadyFought = "BORDER_BLOCKADE_BEGIN_IDEMPOTENCY_CONFLICT";

    // Said by the game itself, before it asks the server.
    public const string UnknownSeason = "ERR_EVENT_NOT_ACTIVE",
        NoSeasonFile = "ERR_CLIENT_CONFIG_MISSING",
        NoSuchDifficulty = "ERR_DIFFICULTY_CONFIG_MISSING",
        ChannelChanged = "ACCOUNT_CONTEXT_CHANGED";
}
