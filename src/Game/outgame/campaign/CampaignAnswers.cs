using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Makes sure that the newest progress of the campaign wins. Several requests may be under way at once, and their
/// answers may arrive in any order. So each request gets a number, and an answer is refused when one to a later request
/// was taken before it.
/// </summary>
sealed class CampaignAnswers : IForgetsAccount
{
    /// <summary>The number of the last request.</summary>
    int _asked;

    /// <summary>The number of the request whose answer was taken last.</summary>
    int _newest;

    /// <summary>How many answers were taken.</summary>
    int _changes;

    /// <summary>The number of the last request at the moment when an answer was last refused.</summary>
    int? _askedAtRefusal;
    Task<CampaignGetProgressResponse>? _reading;
    CampaignStageObjectiveCatalog? _objectives;

    /// <summary>New progress was taken. It may also hold stars, clears or gifts from another device.</summary>
    public event Action? Told;

    /// <summary>
    /// True when an answer was refused and no later request has been answered since: the refused one may have known
    /// something new.
    /// </summary>
    public bool IsReadOwed => _newest <= _askedAtRefusal;

    public void ForgetAccount()
    {
        // Otherwise the next player would wait for an answer that is cancelled, since it was meant for the last one.
        _reading = null;
        _objectives = null;
    }

    public int Ask() => ++_asked;

    public void Tell() => Told.Tell("campaign");

    /// <summary>False when the answer to a later request was taken already.</summary>
    /// <param name="question">The number of the request; null for progress that is newer than all answers.</param>
    public bool TryTake(int? question)
    {
        if (question < _newest)
        {
            _askedAtRefusal = _asked;
            return false;
        }
        _newest = question ?? _asked;
        _changes++;
        return true;
    }

    /// <summary>Asks the server. Calls at the same time share one answer.</summary>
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
        // Another answer was taken meanwhile, and this one may not know yet what it told.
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
