using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Asks the server how far the player has come, and takes over what it tells, also with other answers. Several requests
/// may be under way at once, and their answers may arrive in any order. So an answer is refused when one to a later
/// request was taken before it.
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

    /// <summary>
    /// Takes over the progress that an answer tells. If a later question was answered before, it is ignored, and the
    /// server is asked again.
    /// </summary>
    /// <param name="asked">When the server was asked, as the answer says.</param>
    public void Take(CampaignProgressData progress, ReadTicket asked, bool saveImmediately = false)
    {
        if (asked.Generation < _newest)
        {
            _refused = Now;
            ReadAhead().Watch("reading the campaign");
            return;
        }
        _newest = asked.Generation;
        _taken = Now;
        StageBossKillService.PreserveConfirmedCounts(progress);
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Server.campaignProgress = progress;
        // The server may know clears from another machine.
        OlderCount.RaiseTo(OlderCount.ToldBy(progress));
        PassService.InvalidateCachesForStageProgress();
        save.SaveCheckpoint(SaveMode.MetaOnly, saveImmediately);
        Told.Tell("campaign");
    }

    /// <summary>Asks the server. Calls at the same time share one answer.</summary>
    public Task<CampaignGetProgressResponse> Read()
    {
        if (_reading is not { IsCompleted: false })
            _reading = ReadNow();
        return _reading;
    }

    /// <summary>
    /// Reads the progress before anybody waits for it. Nothing is lost when the server can't be reached: the camp soon
    /// asks again.
    /// </summary>
    public async Task ReadAhead()
    {
        try
        {
            await BackendClient.Ask(Read());
        }
        // Thrown when the answer about defeated bosses can't be used.
        catch (InvalidOperationException problem)
        {
            Log.Info($"[CampaignProgress] {problem.Message}");
        }
    }

    /// <summary>What a stage gives its stars for, as the server counts them.</summary>
    public IReadOnlyList<CampaignStageObjectiveDefinition> ObjectivesOf(
        CampaignChapterDefinition chapter,
        CampaignDifficulty difficulty,
        int stageIndex
    )
    {
        if (difficulty == CampaignDifficulty.Hard)
            return [];
        var route = new CampaignStageRoute { chapterId = chapter.chapterId, stageIndex = stageIndex };
        List<CampaignStageObjectiveRule>? rules = _objectives
            ?.stageOverrides.Find(one => route.IsSame(one.route))
            ?.objectives
            ?? _objectives?.defaultObjectives;
        return rules is not { Count: > 0 }
            ? chapter.GetObjectives(difficulty, stageIndex)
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
        ReadTicket asked;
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
            Take(progress, asked);
        }
        if (!StageBossKillService.HasAuthoritativeCounts)
            await StageBossKillService.RefreshAsync(CancellationToken.None);
        return answer;
    }
}
