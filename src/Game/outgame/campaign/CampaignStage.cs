/// <summary>
/// One stage of the campaign, as the player reads of it: at the gate, on its sign, on the maps and in the camp.
/// </summary>
/// <param name="chapter">Null before any chapter is open, or when the game has no such chapter.</param>
/// <param name="setting">Null when the stage isn't in the game yet.</param>
public sealed class CampaignStage(CampaignChapterDefinition? chapter, CampaignStageRoute route, StageSetting? setting)
{
    /// <summary>In most chapters, the same places come again after this many stages.</summary>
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

    public StageSetting? Setting => setting;

    public StageType Place => setting?.stageType ?? StageType.None;

    /// <summary>
    /// The stage's number and place, and how often the chapter has led there by now: "12. Sewer II". Hard stages have
    /// an H before the number.
    /// </summary>
    public string Title
    {
        get
        {
            if (chapter is null || !route.IsValid)
                return "";
            string number = $"{(route.difficulty == CampaignDifficulty.Hard ? "H" : "")}{route.stageIndex + 1}",
                times = RomanNumeral.Of(Times);
            string? own = chapter.GetStageNode(route.difficulty, route.stageIndex)?.displayNameOverride;
            return string.IsNullOrWhiteSpace(own)
                ? StageNames.Of(Place).Numbered(number, times)
                : $"{number}. {own} {times}";
        }
    }

    /// <summary>How often the chapter has led to this place by now, with this stage.</summary>
    public int Times =>
        chapter is null || setting is null
            ? route.stageIndex / UsualPlaces + 1
            : Enumerable
                .Range(0, route.stageIndex + 1)
                .Count(stage =>
                    chapter.TryGetStageSetting(route.difficulty, stage, out StageSetting? other)
                    && other.stageType == setting.stageType
                );

    /// <summary>The highest floor that the player ever reached, counted from 1; 0 when he was never there.</summary>
    public int BestFloor
    {
        get
        {
            if (setting is null)
                return 0;
            BestFloors known = SaveLoadDataManager.Instance.BestFloors;
            int best = known.Of(setting.stageType, BestFloors.KeyOf(route));
            // Of a run that began at the gate, only the stage's number is kept.
            if (OlderCount.Knows(route.chapterId, route.difficulty))
                best = Math.Max(best, known.Of(setting.stageType, route.stageIndex));
            return ClearedStages.Now.Has(route) ? Math.Max(best, setting.totalFloors) : best;
        }
    }

    public static CampaignStage Find(CampaignStageRoute route)
    {
        StageManager.Instance.CampaignCatalog.TryResolve(
            route,
            out CampaignChapterDefinition? chapter,
            out StageSetting? setting
        );
        return new(chapter, route, setting);
    }

    /// <summary>The gate knows only the normal stages of the first chapter, as <see cref="NormalStages"/> does.</summary>
    public static CampaignStage AtGate(int index) =>
        Find(new() { chapterId = StageManager.FirstChapterId, stageIndex = index });
}
