/// <summary>
/// What a place is called: in English, for a screen that finds no text, and by the keys of its texts.
/// </summary>
/// <param name="Key">Null for what no player ever enters.</param>
/// <param name="Task">
/// The quest to clear a stage of the campaign there; empty for places that aren't in the campaign.
/// </param>
/// <param name="Title">
/// The name with blanks for the stage's number and for how often the place has come. Left out, the title is put
/// together from these.
/// </param>
public sealed record StageNames(string English, string? Key, string Task = "", string? Title = null)
{
    /// <summary>In the player's language.</summary>
    public string Name => UiLocalizationHelper.Find(Key) ?? English;

    /// <param name="times">How often the place has come, in Roman numerals.</param>
    public string Numbered(string number, string times) =>
        UiLocalizationHelper.Find(Title, number, times) ?? $"{number}. {Name} {times}";

    /// <summary>The save of a newer release may name a place that this one doesn't know.</summary>
    public static StageNames Of(StageType stage) => Enum.IsDefined(stage) ? OfKnown(stage) : new($"{stage}", null);

    /// <summary>The key of a room's own name; null for a room that is called like its place.</summary>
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

    /// <summary>The build fails when a place of the list has no line here.</summary>
    static StageNames OfKnown(StageType stage) =>
        stage switch
        {
            StageType.None or StageType.Classic or StageType.PvP => new($"{stage}", null),
            StageType.Tutorial => new("Tutorial", "Chapter_Tutorial_Name"),
            StageType.Camp => new("Camp", "Chapter_Camp_Name"),
            StageType.Prison => new(
                "Dungeon",
                "Chapter_Dungeon_Name",
                "Quest_Prison_Title_1",
                "Chapter_Dungeon_Format"
            ),
            StageType.Sewer => new("Sewer", "Chapter_Sewer_Name", "Quest_Sewer_Title_1", "Chapter_Sewer_Format"),
            StageType.Library => new(
                "Library",
                "Chapter_Library_Name",
                "Quest_Library_Title_1",
                "Chapter_Library_Format"
            ),
            StageType.Kitchen => new(
                "Kitchen",
                "Chapter_Kitchen_Name",
                "Quest_Kitchen_Title_1",
                "Chapter_Kitchen_Format"
            ),
            StageType.Training => new(
                "Training Grounds",
                "Chapter_TrainingGround_Name",
                "Quest_TrainingGround_Title_1",
                "Chapter_TrainingGround_Format"
            ),
            StageType.Harbor => new("Harbor", "Chapter_Harbor_Name", "Quest_Harbor_Title_1", "Chapter_Harbor_Format"),
            StageType.ClockTower => new(
                "Clock Tower",
                "Chapter_ClockTower_Name",
                "Quest_ClockTower_Title_1",
                "Chapter_ClockTower_Format"
            ),
            StageType.Garden => new("Garden", "Chapter_Garden_Name", "Quest_Garden_Title_1", "Chapter_Garden_Format"),
            StageType.ForbiddenForest => new(
                "Forbidden Forest",
                "UI_ForbiddenForest_Name",
                "Quest_ForbiddenForest_Title_1"
            ),
            StageType.Cethedral => new(
                "Cathedral",
                "Chapter_Cathedral_Name",
                "Quest_Cathedral_Title_1",
                "Chapter_Cathedral_Format"
            ),
            StageType.DesolateMausoleum => new(
                "Desolate Mausoleum",
                "UI_DesolateMausoleum_Name",
                "Quest_DesolateMausoleum_Title_1"
            ),
            StageType.WhiteNightSnowfield => new(
                "White Night Snowfield",
                "UI_WhiteNightSnowfield_Name",
                "Quest_WhiteNightSnowfield_Title_1"
            ),
            StageType.RedCanyon => new("Red Canyon", "UI_RedCanyon_Name", "Quest_RedCanyon_Title_1"),
            StageType.FadedRoyalCapital => new(
                "Faded Royal Capital",
                "UI_FadedRoyalCapital_Name",
                "Quest_FadedRoyalCapital_Title_1"
            ),
            StageType.Gate => new("Gate", "Chapter_Gate_Name", "Quest_Gate_Title_1", "Chapter_Gate_Format"),
            StageType.GoldenGhoul => new("Golden Ghoul's Hideout", "UI_GoldenGhoulHideout_Name"),
            StageType.BorderBlockade => new("BorderBlockade", "UI_BoundaryBlockadeBattle"),
            StageType.Stardust => new("Stardust Dungeon", "UI_Dungeon_Stardust"),
            StageType.StoneDaily => new("Hidden Mine", "UI_SecretMine_Name"),
            StageType.TrialOfBlasphemer => new("Trial", "stage.trial"),
            StageType.IcePuzzle => new("Ice puzzle", "stage.ice-puzzle"),
            StageType.Sokoban => new("Box puzzle", "stage.box-puzzle"),
        };
}
