/// <summary>Translates a stage into its flag, and knows to which part of the classic challenge it belongs.</summary>
public static class StageTypeConverter
{
    static readonly IReadOnlyList<StageType> _none = [];
    static readonly IReadOnlyList<StageType> _theme1 = [StageType.Prison, StageType.Sewer];
    static readonly IReadOnlyList<StageType> _theme2 = [StageType.Kitchen, StageType.Library, StageType.Harbor];
    static readonly IReadOnlyList<StageType> _theme3 =
    [
        StageType.Training,
        StageType.ClockTower,
        StageType.Garden,
        StageType.Cethedral,
    ];
    static readonly IReadOnlyList<StageType> _theme4 = [StageType.Gate];

    /// <summary>Enemies, things and tiles name their stages by these flags. Some stages have none.</summary>
    public static StageTypeWithFlag StageTypeToFlag(StageType stage) =>
        stage switch
        {
            StageType.Camp => StageTypeWithFlag.Camp,
            // The tutorial borrows the enemies, features and tiles of the prison.
            StageType.Tutorial => StageTypeWithFlag.Prison,
            StageType.Prison => StageTypeWithFlag.Prison,
            StageType.Sewer => StageTypeWithFlag.Sewer,
            StageType.Library => StageTypeWithFlag.Library,
            StageType.Kitchen => StageTypeWithFlag.Kitchen,
            StageType.Training => StageTypeWithFlag.Training,
            StageType.Harbor => StageTypeWithFlag.Harbor,
            StageType.ClockTower => StageTypeWithFlag.ClockTower,
            StageType.Garden => StageTypeWithFlag.Garden,
            StageType.ForbiddenForest => StageTypeWithFlag.ForbiddenForest,
            StageType.Cethedral => StageTypeWithFlag.Cethedral,
            StageType.DesolateMausoleum => StageTypeWithFlag.DesolateMausoleum,
            StageType.WhiteNightSnowfield => StageTypeWithFlag.WhiteNightSnowfield,
            StageType.RedCanyon => StageTypeWithFlag.RedCanyon,
            StageType.FadedRoyalCapital => StageTypeWithFlag.FadedRoyalCapital,
            StageType.Gate => StageTypeWithFlag.Gate,
            _ => StageTypeWithFlag.None,
        };

    /// <summary>The numbers from 90 to 99 are reserved for the stages of events.</summary>
    public static bool IsEventStage(StageType stage) => (int)stage is >= 90 and <= 99;

    public static ThemeGroup GetThemeGroup(StageType stage)
    {
        for (ThemeGroup group = ThemeGroup.Theme1; group <= ThemeGroup.Theme4; group++)
            if (GetClassicCandidates(group).Contains(stage))
                return group;
        return ThemeGroup.None;
    }

    /// <summary>
    /// The stages from which a segment of the classic challenge is drawn. The order decides the draw.
    /// </summary>
    public static IReadOnlyList<StageType> GetClassicCandidates(ThemeGroup group) =>
        group switch
        {
            ThemeGroup.Theme1 => _theme1,
            ThemeGroup.Theme2 => _theme2,
            ThemeGroup.Theme3 => _theme3,
            ThemeGroup.Theme4 => _theme4,
            _ => _none,
        };

    /// <summary>The stage whose place on the map shows a segment. That is always the segment's own stage.</summary>
    public static StageType GetClassicPresentationAnchor(StageType stage) => stage;
}
