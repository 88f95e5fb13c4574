using Engine;

/// <summary>
/// One stage of the campaign, and what the player reads of it: on the screen before a run, on the map that later takes
/// its place, and in the camp. What else he should know beforehand belongs here, too. <see cref="DungeonEnterPopupUI"/>
/// and <see cref="StagePlate"/> show it.
/// </summary>
/// <param name="Chapter">Null before any chapter is open, or when the game has no such chapter.</param>
/// <param name="Setting">Null when the stage isn't in the game yet.</param>
public sealed record CampaignStage(CampaignChapterDefinition? Chapter, CampaignStageRoute Route, StageSetting? Setting)
{
    /// <summary>For stages that aren't in the game yet: after how many of them a place usually comes again.</summary>
    const int UsualPlaces = 10;

    /// <summary>Where the run takes place that is under way or begins now.</summary>
    public static CampaignStage OfRun
    {
        get
        {
            StageManager stages = StageManager.Instance;
            return stages.TryGetActiveCampaignRoute(out CampaignStageRoute? route, out _)
                ? Find(route)
                : AtGate(stages.NormalStages.Start);
        }
    }

    public StageType Place => Setting?.stageType ?? StageType.None;

    /// <summary>How strong a hero should be there; 0 when that isn't known.</summary>
    public int Power => StageManager.Instance.CampaignCatalog.CalculateRecommendedCombatPower(Setting);

    /// <summary>Counted from 1. Hard stages say that they are.</summary>
    public string Number =>
        Route.difficulty == CampaignDifficulty.Hard
            ? Game.Of<Texts>().Format("stage.hard", Route.stageIndex + 1)
            : $"{Route.stageIndex + 1}";

    /// <summary>
    /// The stage's number and place, and how often the chapter has led there by now: "12. Sewer II".
    /// </summary>
    public string Title
    {
        get
        {
            if (Chapter is null || !Route.IsValid)
                return "";
            string times = RomanNumeral.Of(Times);
            string? own = Chapter.GetStageNode(Route.difficulty, Route.stageIndex)?.displayNameOverride;
            return string.IsNullOrWhiteSpace(own)
                ? StageNames.Of(Place).Numbered(Number, times)
                : $"{Number}. {own} {times}";
        }
    }

    /// <summary>What is different in this round of the chapter, in a few words; null where nothing is.</summary>
    public string? Theme =>
        UiLocalizationHelper.Find(
            Chapter?.GetBlock(Route.difficulty, Route.stageIndex)?.displayNameLocalizationKey ?? ""
        );

    /// <summary>How often the chapter has led to this place by now, with this stage.</summary>
    public int Times =>
        Chapter is null || Setting is null
            ? Route.stageIndex / UsualPlaces + 1
            : Enumerable
                .Range(0, Route.stageIndex + 1)
                .Count(stage =>
                    Chapter.TryGetStageSetting(Route.difficulty, stage, out StageSetting? other)
                    && other.stageType == Setting.stageType
                );

    /// <summary>The highest floor that the player ever cleared, counted from 1; 0 for none.</summary>
    public int BestFloor
    {
        get
        {
            if (Setting is null)
                return 0;
            BestFloors known = SaveLoadDataManager.Instance.BestFloors;
            int best = known.Of(Setting.stageType, BestFloors.KeyOf(Route));
            // Of a run that began at the gate, only the stage's number is kept.
            if (OlderCount.Knows(Route.chapterId, Route.difficulty))
                best = Math.Max(best, known.Of(Setting.stageType, Route.stageIndex));
            return ClearedStages.Now.Has(Route) ? Math.Max(best, Setting.totalFloors) : best;
        }
    }

    public string BestFloorLine =>
        BestFloor is > 0 and var best
            ? Game.Of<Texts>().Format("UI_MaxSurvivalFloor_Format", best)
            : Game.Of<Texts>().Get("entry.best_none");

    public static CampaignStage Find(CampaignStageRoute route)
    {
        StageManager.Instance.CampaignCatalog.TryResolve(
            route,
            out CampaignChapterDefinition? chapter,
            out StageSetting? setting
        );
        return new(chapter, route, setting);
    }

    /// <summary>Like <see cref="NormalStages"/>, the gate knows only those of the first chapter.</summary>
    public static CampaignStage AtGate(int index) =>
        Find(new() { chapterId = StageManager.FirstChapterId, stageIndex = index });
}
