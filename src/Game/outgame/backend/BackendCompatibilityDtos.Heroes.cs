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

    public sealed class CharacterFragmentSnapshotDto
    {
        public int fragmentBronik;
        public int fragmentBelfa;
        public int fragmentLuen;
        public int fragmentBrogan;
        public int fragmentMukhyeon;
        public int fragmentE100;
        public int fragmentKaen;
        public int fragmentKaron;
        public int fragmentTsubaki;
        public int fragmentSilvia;
        public int fragmentShaman;
        public int fragmentShinobi;
        public int fragmentChatri;
        public int fragmentNiv;
        public int fragmentLyncia;
        public int fragmentZin;
        public int fragmentRumey;
    }

    public sealed class CharacterProgressDto
    {
        public int type;
        public bool isUnlocked;
        public int breakthroughLevel;
        public List<int>? unlockedSkinIndices;
    }

    /// <summary>Which blessings the account has unlocked, and which it has met.</summary>
    public sealed class BlessUnlockResultDto
    {
        public bool ok;
        public string? error;
        public List<int>? unlockedBlessingItemIds;
        public List<int>? discoveredBlessingItemIds;
    }
}
