/// <summary>
/// The names of stages and of special rooms: a key of the texts, and a name in English for a stage without a text.
/// </summary>
public static class StageNames
{
    public static (string? Key, string Fallback) Of(StageType stage) =>
        stage switch
        {
            StageType.Tutorial => ("Chapter_Tutorial_Name", "Tutorial"),
            StageType.Prison => ("Chapter_Dungeon_Name", "Dungeon"),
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
            StageType.GoldenGhoul => ("UI_GoldenGhoulHideout_Name", "Golden Ghoul's Hideout"),
            StageType.BorderBlockade => ("UI_BoundaryBlockadeBattle", nameof(StageType.BorderBlockade)),
            StageType.Stardust => ("UI_Dungeon_Stardust", "Stardust Dungeon"),
            StageType.StoneDaily => ("UI_SecretMine_Name", "Hidden Mine"),
            StageType.TrialOfBlasphemer => ("stage.trial", "Trial"),
            StageType.IcePuzzle => ("stage.ice-puzzle", "Ice puzzle"),
            StageType.Sokoban => ("stage.box-puzzle", "Box puzzle"),
            _ => (null, stage.ToString()),
        };

    /// <summary>
    /// The key of a title with blanks for the stage's number and for how often the place has come; null when there is
    /// none.
    /// </summary>
    public static string? FormatOf(StageType stage) =>
        stage switch
        {
            StageType.Prison => "Chapter_Dungeon_Format",
            StageType.Sewer => "Chapter_Sewer_Format",
            StageType.Library => "Chapter_Library_Format",
            StageType.Kitchen => "Chapter_Kitchen_Format",
            StageType.Training => "Chapter_TrainingGround_Format",
            StageType.Harbor => "Chapter_Harbor_Format",
            StageType.ClockTower => "Chapter_ClockTower_Format",
            StageType.Garden => "Chapter_Garden_Format",
            StageType.Cethedral => "Chapter_Cathedral_Format",
            StageType.Gate => "Chapter_Gate_Format",
            _ => null,
        };

    /// <summary>The key of the stage's task; empty for stages that needn't be cleared.</summary>
    public static string QuestOf(StageType stage) =>
        stage switch
        {
            StageType.Prison => "Quest_Prison_Title_1",
            StageType.Sewer => "Quest_Sewer_Title_1",
            StageType.Library => "Quest_Library_Title_1",
            StageType.Kitchen => "Quest_Kitchen_Title_1",
            StageType.Training => "Quest_TrainingGround_Title_1",
            StageType.Harbor => "Quest_Harbor_Title_1",
            StageType.ClockTower => "Quest_ClockTower_Title_1",
            StageType.Garden => "Quest_Garden_Title_1",
            StageType.ForbiddenForest => "Quest_ForbiddenForest_Title_1",
            StageType.Cethedral => "Quest_Cathedral_Title_1",
            StageType.DesolateMausoleum => "Quest_DesolateMausoleum_Title_1",
            StageType.WhiteNightSnowfield => "Quest_WhiteNightSnowfield_Title_1",
            StageType.RedCanyon => "Quest_RedCanyon_Title_1",
            StageType.FadedRoyalCapital => "Quest_FadedRoyalCapital_Title_1",
            StageType.Gate => "Quest_Gate_Title_1",
            _ => "",
        };

    /// <summary>The key of a room's own name; null for a room that is called like its stage.</summary>
    public static string? KeyOf(RoomType room) =>
        room switch
        {
            RoomType.KarmaShop => "SpecialRoom_FateRift_Name",
            RoomType.Blessing => "SpecialRoom_HallBlessing_Name",
            RoomType.BlessRearrange => "SpecialRoom_SanctuaryTuning_Name",
            RoomType.Pot => "SpecialRoom_JarStorage_Name",
            RoomType.TreasureBox => "SpecialRoom_ForgottenVault_Name",
            _ => null,
        };
}
