using Engine;

/// <summary>The raid that is being prepared or played.</summary>
public static partial class BorderBlockadeService
{
    public static PendingRunContext? PendingRun
    {
        get => Game.Find<PendingRunContext>();
        set
        {
            if (Game.Find<PendingRunContext>() is { } old) Game.Current.Remove(old);
            if (value is not null) Game.Current.Add(value);
        }
    }

    public sealed class PartyMember
    {
        public PlayerType playerType;
        public int skinIndex;
    }

    public sealed partial class PendingRunContext
    {
        public BorderBlockadeSeasonConfig? config;
        public BorderBlockadeDifficulty difficulty = BorderBlockadeDifficulty.Easy;

        /// <summary>Who fights, in this order.</summary>
        public List<PlayerType> party = [];

        /// <summary>The same heroes with their skins; empty for their own look.</summary>
        public List<PartyMember> partyMembers = [];

        /// <summary>The board of all its heroes; empty until the player has laid it.</summary>
        public List<BorderBlockadeRaidBlessPlacement> raidBlessPlacements = [];
    }
}
