namespace OutGame.Backend;

public static partial class BackendCompatibilityDtos
{
    /// <summary>The heroes of the account, and what it has collected for them.</summary>
    public sealed class CharacterAuthorityResultDto
    {
        public bool ok;
        public string? error;
        public int? newStarGemBalance;
        public int? skinTicket;
        public CharacterFragmentSnapshotDto? fragments;
        public List<CharacterProgressDto>? characterProgress;
    }

    public sealed class CharacterFragmentSnapshotDto : CharacterFragmentSnapshotFb;

    public sealed class CharacterProgressDto : CharacterProgressEntryFb;

    /// <summary>Which blessings the account has unlocked, and which it has met.</summary>
    public sealed class BlessUnlockResultDto
    {
        public bool ok;
        public string? error;
        public List<int>? unlockedBlessingItemIds;
        public List<int>? discoveredBlessingItemIds;
    }
}
