using Engine;
using OutGame.Backend;

/// <summary>
/// The server's answers about the campaign. Since they may overtake each other, questions are counted.
/// </summary>
sealed class CampaignAnswers
{
    int _asked,
        _newest,
        _changes;

    /// <summary>The newest question at the time when an answer was last too late to be taken.</summary>
    int? _refused;
    Task<CampaignGetProgressResponse>? _reading;
    CampaignStageObjectiveCatalog? _objectives;

    /// <summary>Stars, clears or gifts may have come from another device.</summary>
    public event Action? Told;

    /// <summary>An answer came too late to be taken, and no later question has told what it knew.</summary>
    public bool IsReadOwed => _newest <= _refused;

    public int Ask() => ++_asked;

    public void Tell() => Told.Tell("campaign");

    /// <summary>False for an answer to a question that was asked before the one whose answer is known.</summary>
    public bool TryTake(int? question)
    {
        if (question < _newest)
        {
            _refused = _asked;
            return false;
        }
        _newest = question ?? _asked;
        _changes++;
        return true;
    }

    /// <summary>Calls at the same time share one answer.</summary>
    public Task<CampaignGetProgressResponse> Read()
    {
        if (_reading is not { IsCompleted: false })
            _reading = ReadNow();
        return _reading;
    }

    public IReadOnlyList<CampaignStageObjectiveDefinition> ObjectivesOf(
        string chapterId,
        CampaignDifficulty difficulty,
        int stageIndex
    )
    {
        List<CampaignStageObjectiveRule>? rules = _objectives
            ?.stageOverrides.Find(one =>
                one.route is { } route
                && route.stageIndex == stageIndex
                && route.difficulty == difficulty
                && route.chapterId == chapterId
            )
            ?.objectives
            ?? _objectives?.defaultObjectives;
        return rules is null
            ? []
            :
            [
                .. rules.Select(rule => new CampaignStageObjectiveDefinition
                {
                    type = (CampaignStageObjectiveType)rule.type,
                    intValue = Math.Max(0, rule.intValue),
                }),
            ];
    }

    async Task<CampaignGetProgressResponse> ReadNow()
    {
        CampaignGetProgressResponse answer;
        int question,
            changes;
        do
        {
            question = Ask();
            changes = _changes;
            answer = await BackendClients.Campaign.GetProgressAsync(CancellationToken.None);
        }
        // A clear that was told meanwhile may not be in this answer.
        while (answer is { ok: true, campaignProgress: not null } && _changes != changes);
        if (answer is { ok: true, campaignProgress: { } progress })
        {
            if (answer.objectiveCatalog is { defaultObjectives.Count: > 0 } told)
                _objectives = told;
            CampaignProgressService.ApplyAuthoritativeProgress(progress, saveImmediately: false, question);
        }
        if (!StageBossKillService.HasAuthoritativeCounts)
            await StageBossKillService.RefreshAsync(CancellationToken.None);
        return answer;
    }
}
