/// <summary>How stages and rooms with a name of their own are called: a key of the texts, and what is shown when it has none.</summary>
public static class StageNames
{
    /// <summary>
    /// Gives a pair: the key to look up in the texts, and the name that is shown when the key is
    /// null or its text is missing or empty. The keys follow no pattern that could be built from
    /// the enum, so each stage needs its own line: Training has Chapter_TrainingGround_Name,
    /// StoneDaily has UI_SecretMine_Name. A stage without a line gets a null key and its enum name
    /// as fallback, so it is still announced with something. When KeyOf supplies a key for a
    /// special room, the fallback remains that of the stage: a KarmaShop in the Sewer whose text is
    /// missing is shown as "Sewer".
    /// </summary>
    public static (string? Key, string Fallback) Of(StageType stage) => stage switch
    {
        StageType.Tutorial or StageType.Prison => ("Chapter_Dungeon_Name", "Dungeon"),
        StageType.Camp => ("Chapter_Camp_Name", "Camp"),
        StageType.Sewer => ("Chapter_Sewer_Name", "Sewer"),
        StageType.Library => ("Chapter_Library_Name", "Library"),
        StageType.Kitchen => ("Chapter_Kitchen_Name", "Kitchen"),
        StageType.Training => ("Chapter_TrainingGround_Name", "Training Grounds"),
        StageType.Harbor => ("Chapter_Harbor_Name", "Harbor"),
        StageType.ClockTower => ("Chapter_ClockTower_Name", "Clock Tower"),
        StageType.Garden => ("Chapter_Garden_Name", "Garden"),
        StageType.ForbiddenForest => ("UI_ForbiddenForest_Name", "Forbidden Forest"),
        StageType.Cethedral => ("Chapter_Cathedral_Name", "Cathedral"),
        StageType.DesolateMausoleum => ("UI_DesolateMausoleum_Name", "Desolate Mausoleum"),
        StageType.WhiteNightSnowfield => ("UI_WhiteNightSnowfield_Name", "White Night Snowfield"),
        StageType.RedCanyon => ("UI_RedCanyon_Name", "Red Canyon"),
        StageType.FadedRoyalCapital => ("UI_FadedRoyalCapital_Name", "Faded Royal Capital"),
        StageType.Gate => ("Chapter_Gate_Name", "Gate"),
        StageType.GoldenGhoul => ("UI_GoldenGhoulHideout_Name", "Golden Ghoul Hideout"),
        StageType.BorderBlockade => ("UI_BoundaryBlockadeBattle", nameof(StageType.BorderBlockade)),
        StageType.Stardust => ("UI_Dungeon_Stardust", "Stardust Dungeon"),
        StageType.StoneDaily => ("UI_SecretMine_Name", "Hidden Mine"),
        _ => (null, stage.ToString()),
    };

    /// <summary>Null for a room that is called like its stage.</summary>
    public static string? KeyOf(RoomType room) => room switch
    {
        RoomType.KarmaShop => "SpecialRoom_FateRift_Name",
        RoomType.Blessing => "SpecialRoom_HallBlessing_Name",
        RoomType.BlessRearrange => "SpecialRoom_SanctuaryTuning_Name",
        RoomType.Pot => "SpecialRoom_JarStorage_Name",
        RoomType.TreasureBox => "SpecialRoom_ForgottenVault_Name",
        _ => null,
    };
}
