using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Makes sure that the newest progress of the campaign wins. Several requests may be under way at once, and their
/// answers may arrive in any order. So an answer is refused when one to a later request was taken before it.
/// </summary>
sealed class CampaignAnswers : IForgetsAccount
{
    // Moments, as the numbers of tickets.

    /// <summary>When the server was asked for the answer that was taken last, and when that was taken.</summary>
    long _newest,
        _taken;

    /// <summary>When an answer was last refused.</summary>
    long _refused;
    Task<CampaignGetProgressResponse>? _reading;
    CampaignStageObjectiveCatalog? _objectives;

    /// <summary>New progress was taken. It may also hold stars, clears or gifts from another device.</summary>
    public event Action? Told;

    /// <summary>
    /// True when an answer was refused and no later request has been answered since: the refused one may have known
    /// something new.
    /// </summary>
    public bool IsReadOwed => _newest < _refused;

    static long Now => RewardSettlement.CaptureReadTicket().Generation;

    public void ForgetAccount()
    {
        // Otherwise the next player would wait for an answer that is cancelled, since it was meant for the last one.
        _reading = null;
        _objectives = null;
    }

    public void Tell() => Told.Tell("campaign");

    /// <summary>False when the answer to a later request was taken already.</summary>
    public bool TryTake(RewardSettlement.ReadTicket asked)
    {
        if (asked.Generation < _newest)
        {
            _refused = Now;
            return false;
        }
        _newest = asked.Generation;
        _taken = Now;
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
        RewardSettlement.ReadTicket asked;
        do
        {
            asked = RewardSettlement.CaptureReadTicket();
            answer = await BackendClients.Campaign.GetProgressAsync(CancellationToken.None);
        }
        // Another answer was taken meanwhile, and this one may not know yet what it told.
        while (answer is { ok: true, campaignProgress: not null } && _taken > asked.Generation);
        if (answer is { ok: true, campaignProgress: { } progress })
        {
            if (answer.objectiveCatalog is { defaultObjectives.Count: > 0 } told)
                _objectives = told;
            CampaignProgressService.Take(progress, asked);
        }
        if (!StageBossKillService.HasAuthoritativeCounts)
            await StageBossKillService.RefreshAsync(CancellationToken.None);
        return answer;
    }
}
