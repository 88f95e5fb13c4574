namespace Audio.BGM;

/// <summary>Knows which state of the music belongs to which room, and which states belong to a stage.</summary>
public static class BgmStates
{
    public static BgmState Of(RoomType room) =>
        room switch
        {
            RoomType.Lobby => BgmState.Camp,
            RoomType.KarmaShop => BgmState.HazelRoom,
            RoomType.CombatNoSecret or RoomType.CombatWithSecret => BgmState.StageCombat,
            RoomType.Blessing => BgmState.StageBlessing,
            RoomType.Shop => BgmState.StageShop,
            RoomType.BlessRearrange => BgmState.StageBlessRearrange,
            RoomType.Pot => BgmState.StagePot,
            RoomType.TreasureBox => BgmState.StageTreasureBox,
            RoomType.Boss => BgmState.StageBoss,
            RoomType.GoldenGhoul => BgmState.StageGoldenGhoul,
            RoomType.Stardust => BgmState.StageStardust,
            RoomType.BorderBlockade => BgmState.StageBorderBlockade,
            RoomType.TrialOfBlasphemer => BgmState.StageWave,
            RoomType.IcePuzzle => BgmState.StageIcePuzzle,
            RoomType.Sokoban => BgmState.StageSokoban,
            _ => BgmState.StageOther,
        };

    public static bool IsOfStage(BgmState state) =>
        state
            is >= BgmState.StageCombat
                and <= BgmState.StageOther
                or BgmState.StageWave
                or BgmState.StageIcePuzzle
                or BgmState.StageSokoban;

    /// <summary>Whether a state that stays the same has to look up its track again in the new room or stage.</summary>
    public static bool HasMoved(BgmState state, in BgmContext from, in BgmContext to)
    {
        bool hasOtherRoom = from.RoomType != to.RoomType;
        return state switch
        {
            // These have one track for all stages.
            BgmState.StageShop or BgmState.StageBlessing or BgmState.StagePot or BgmState.HazelRoom => hasOtherRoom,
            BgmState.StageTreasureBox or BgmState.StageBlessRearrange => false,
            _ => IsOfStage(state) && (hasOtherRoom || from.StageType != to.StageType),
        };
    }
}
