using Engine;

/// <summary>What the chosen stage asks for, and what a run there pays.</summary>
public sealed class StagePlate : Component
{
    public required Text stageNameText,
        stageSubtitleText,
        recommendedPowerText,
        seedsText,
        gemsText;
    public required Box gemsTaken,
        panel;
    public required Group goals,
        best;
    public required StageGoal goal1,
        goal2,
        goal3;

    /// <summary>The colour of the line that says that an old stage pays less.</summary>
    public required Color alert;

    /// <summary>
    /// How high the panel is with the stars of a normal stage, with only the line about old stages, and with neither.
    /// </summary>
    public float heightWithStars = 512,
        heightWithWord = 280,
        heightWithout = 230;

    bool _isHard,
        _isOld;

    /// <summary>How many star seeds a whole run brings.</summary>
    public int Seeds { get; private set; }

    /// <param name="rewardScale">Below 1 for old stages.</param>
    public void Show(CampaignStage stage, float rewardScale, int multiplier)
    {
        _isHard = stage.Route.difficulty == CampaignDifficulty.Hard;
        _isOld = rewardScale < 1;
        stageNameText.WriteBy(() => stage.Title);
        stageSubtitleText.WriteBy(() => Subtitle(stage));
        stageSubtitleText.color = _isOld ? alert : null;
        ShowPower(stage.Power);
        goals.Object.IsOn = !_isHard;
        if (!_isHard)
            ShowGoals(stage);
        ShowPay(stage, rewardScale, multiplier);
    }

    /// <summary>Lowers the panel for a hard stage: without stars it needs less room, and the boss gets more.</summary>
    /// <param name="part">How far the scene has sunk, up to 1.</param>
    public void Sink(float part)
    {
        panel.size.Y = float.Lerp(heightWithStars, _isHard && _isOld ? heightWithWord : heightWithout, part);
        // In a low panel, the lines of a normal stage would cover the rewards.
        goals.alpha = Math.Max(0, 1 - 4 * part);
        best.alpha = _isHard ? 1 : goals.alpha;
    }

    string Subtitle(CampaignStage stage) =>
        _isOld ? Game.Of<Texts>().Get("UI_Desc_PastStageReward_50")
        : stage.Setting is null ? Game.Of<Texts>().Get("stage.not_ready")
        : _isHard ? ""
        : stage.Theme is { } theme ? $"{theme} · {stage.BestFloorLine}"
        : stage.BestFloorLine;

    /// <summary>Also shows the hero's own power when that is too low. He may try all the same.</summary>
    void ShowPower(int needed)
    {
        var power = new PowerCheck(needed);
        if (power.IsTooWeak)
            recommendedPowerText.Show("stage.power_own", $"<weak>{power.Own}</weak>/{power.Needed}");
        else
            recommendedPowerText.Show("stage.power", power.Needed);
    }

    void ShowGoals(CampaignStage stage)
    {
        CampaignStageRoute route = stage.Route;
        int won = CampaignProgressService.GetCompletedObjectiveMask(route);
        IReadOnlyList<CampaignStageObjectiveDefinition> asked = CampaignProgressService.GetObjectiveDefinitions(
            stage.Chapter,
            route.difficulty,
            route.stageIndex
        );
        foreach ((int row, StageGoal goal) in new[] { goal1, goal2, goal3 }.Index())
            goal.Show(StageWords.Goal(asked, row), (won & (1 << row)) != 0);
    }

    void ShowPay(CampaignStage stage, float rewardScale, int multiplier)
    {
        StageSetting? setting = stage.Setting;
        int order = stage.Chapter?.GetStarSeedRewardOrder(stage.Route.difficulty, stage.Route.stageIndex) ?? 0;
        Seeds = StarSeedReward.Amount(order, setting?.totalFloors ?? 0, multiplier, rewardScale);
        seedsText.Value = Seeds.ToString("N0", Texts.Writing);
        int gems = setting?.firstClearRewards.Sum(static reward => reward.amount) ?? 0;
        gemsText.Value = gems.ToString("N0", Texts.Writing);
        gemsTaken.Object.IsOn = CampaignProgressService.IsStageCleared(stage.Route);
        gemsText.Object.IsOn = !gemsTaken.Object.IsOn;
    }
}
