/*
 * Plays just enough of the game, through real calls to the server, for a battle pass to advance.
 * Each button hands Play a mode and a task; Play runs the task, reads the list of passes anew and
 * opens the one with that mode. One flag is shared by the buttons, so a single task runs at a
 * time. Co_Prepare has to log in and load currencies, quests and campaign progress first, because
 * the tasks read them from the managers.
 */
using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Lets each pass grow by one level, through the kind of play that it counts. The stones and seeds that this costs are
/// given along with it.
/// </summary>
public sealed class PlaygroundPass : Component
{
    public required Button passes,
        quests,
        stage,
        draws,
        astra,
        mine,
        chapter;

    /// <summary>A press is still being played.</summary>
    bool _isBusy;

    protected override void Created()
    {
        passes.Clicked += static () => PopupCanvasManager.Instance.OpenPassEnterPopups();
        quests.Clicked += () => Play(PassMode.Xp, DoQuests);
        stage.Clicked += () => Play(PassMode.StageClear, () => ClearStage(CampaignProgressService.Chapter1Id));
        draws.Clicked += () => Play(PassMode.EquipmentDrawCount, Draw);
        astra.Clicked += () => Play(PassMode.AstraLevel, RaiseAstra);
        mine.Clicked += () => Play(PassMode.HiddenMineFloor, Dig);
        chapter.Clicked += () => Play(PassMode.CampaignStageClear, BeginChapter);
    }

    protected override void Started() => Run(Co_Prepare());

    /// <summary>
    /// The steps run one after another: the account comes first, since the rest is read for it, and
    /// the popup opens last, when the data is there.
    /// </summary>
    static IEnumerator Co_Prepare()
    {
        yield return TryoutAccount.Co_Prepare();
        yield return UserCurrencyManager.Instance.InitializeCurrency();
        yield return DailyQuestManager.Instance.SyncAsync();
        yield return CampaignProgressService.ReadAheadAsync();
        PopupCanvasManager.Instance.OpenPassEnterPopups();
    }

    /// <summary>Plays, and then opens the pass that has grown.</summary>
    void Play(string mode, Func<Task> play)
    {
        // A press during another task is dropped, not queued.
        if (!_isBusy)
            Begin().Watch("letting a pass grow");

        async Task Begin()
        {
            // Set before the first await, so it already holds when the click handler returns and a
            // quick second press finds it.
            _isBusy = true;
            try
            {
                // Without a grant no pass is opened, but the finally block still frees the
                // buttons.
                ServerAnswer<object> played = await BackendClient.Ask(play());
                if (played.Granted is null)
                    return;
                // The list is read past the cache, as one kept from before the task wouldn't show
                // the growth.
                List<PassService.BattlePassListEntry>? all = await PassService.GetBattlePassListAsync(
                    forceRefresh: true
                );
                if (all is not null)
                    PopupCanvasManager.Instance.OpenPassUIBattlePass(
                        all.Find(pass => pass.progressionMode == mode)?.passId,
                        openPurchaseConfirmBattlePass: false
                    );
            }
            finally
            {
                _isBusy = false;
            }
        }
    }

    /// <summary>
    /// Reports the full target of each unfinished quest, then claims all that can be claimed in one
    /// request. Quests whose id the config doesn't know are passed over.
    /// </summary>
    static async Task DoQuests()
    {
        DailyQuestManager today = DailyQuestManager.Instance;
        // ToList settles the selection before the loop, because reporting progress changes what
        // IsQuestCompleted answers.
        foreach (string quest in today.SelectedQuests.Where(quest => !today.IsQuestCompleted(quest)).ToList())
            if (today.Config.GetQuestById(quest) is { } known)
                today.ReportProgress(known.questType, known.targetValue);
        await BackendClients.Quest.ClaimAllAsync(
            new()
            {
                idempotencyKey = PurseCalls.NewKey,
                progressEntries = today.BuildClaimAllProgressSyncSnapshot(today.GetClaimableQuests()),
            },
            CancellationToken.None
        );
    }

    /// <summary>
    /// Starts a run on the stage after the highest cleared one of the normal track, and confirms
    /// its victory.
    /// </summary>
    async Task ClearStage(string chapter)
    {
        CampaignProgressService.TryGetTrack(chapter, CampaignDifficulty.Normal, out CampaignTrackProgress? track);
        // Stages count from 0: without a track the run goes to stage 0, and with stage 4 as the
        // highest cleared one it goes to stage 5.
        int stage = track is null ? 0 : track.highestClearedStageIndex + 1;
        CampaignStageRoute next = new() { chapterId = chapter, stageIndex = stage };
        // One fresh id serves as both the run's id and the idempotency key, so each call of this
        // method counts as a new run.
        string run = $"{Guid.NewGuid():N}";
        CampaignStartRunResponse begun = await BackendClients.Campaign.StartRunAsync(
            new()
            {
                route = next,
                amount = Game.Of<Content>().Get<Economy>(Economy.ResourceName).stamina.runCost,
                clientRunId = run,
                idempotencyKey = run,
                rewardMultiplier = 1,
            },
            CancellationToken.None
        );
        // A refusal is logged and not thrown, so the task still completes normally.
        if (!begun.ok)
        {
            Log.Warning($"[pass] no run: {begun.error}");
            return;
        }
        CampaignConfirmClearResponse cleared;
        // The wait stands before the question, so even the first one comes a second after the
        // start. Only the pending error repeats the loop; success and other errors leave it.
        do
        {
            // The server doesn't accept a victory so soon after the start, so it is asked until it does, or until
            // nobody looks at this screen any more.
            await Task.Delay(TimeSpan.FromSeconds(1), Clock, Lifetime);
            cleared = await CampaignProgressService.ConfirmClearAsync(begun.runId, next);
        } while (cleared.error == "ERR_RUN_SESSION_PENDING");
        if (!cleared.ok)
            Log.Warning($"[pass] no clear: {cleared.error}");
    }

    static async Task Draw()
    {
        // The same number pays and draws: 10 stones are given for 10 pieces.
        const int Pieces = 10;
        await Give(ItemIDType.CrystalStone, Pieces);
        await GachaManager.Instance.RequestAllGacha(Pieces);
    }

    static async Task RaiseAstra()
    {
        await Give(ItemIDType.StarSeed, 100_000);
        AstraManager astra = AstraManager.Instance;
        // Each round passes the milestone gate first, then raises the lower of the two stats, and
        // attack on a tie. From attack 3 and health 3, successful rounds lead to 4 and 3, then to
        // 4 and 4.
        for (int i = 0; i < AstraLevels.ForGift; i++)
        {
            astra.AcknowledgeCurrentMilestoneGate();
            await astra.TryUpgradeStatAsync(
                astra.AttackLevel <= astra.HpLevel ? AstraStatType.Attack : AstraStatType.Hp
            );
        }
    }

    static async Task Dig()
    {
        // The stone is marked before each attempt to clear, as the mark belongs to the current
        // floor and the attempt may move on to the next.
        for (int i = 0; i < PassService.DefaultHiddenMineFloorsPerTier; i++)
        {
            HiddenMineLocalState.MarkStoneObtainedThisFloor();
            HiddenMineLocalState.TryClearFloorAndAdvance();
        }
        // The floors are counted locally, so what waits in the queue is sent before Play asks the
        // server for the passes.
        await DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid);
    }

    /// <summary>Clears the first chapter if need be, and then a stage of the second.</summary>
    async Task BeginChapter()
    {
        const string Chapter = CampaignProgressService.Chapter2Id;
        // No track for the second chapter is taken to mean that the first one still has to be
        // cleared.
        if (!CampaignProgressService.TryGetTrack(Chapter, CampaignDifficulty.Normal, out _))
        {
            var answer = await BackendClient.Ask(
                BackendClients.Save.SetHighestNormalStageClearedForDevCheatAsync(
                    CampaignProgressService.LegacyChapterOneNormalLastStageIndex,
                    CancellationToken.None
                )
            );
            CampaignProgressService.Take(answer.Granted?.campaignProgress, answer.Asked);
        }
        await ClearStage(Chapter);
    }

    /// <summary>
    /// Adds to the wallet on the server under the enum's name, then reads the currencies again so
    /// that the local balances agree before they are spent.
    /// </summary>
    static async Task Give(ItemIDType what, int amount)
    {
        await BackendClients.Wallet.MutateCurrencyAsync(
            new()
            {
                currency = $"{what}",
                delta = amount,
                reason = "tryout",
                idempotencyKey = PurseCalls.NewKey,
            },
            CancellationToken.None
        );
        await UserCurrencyManager.Instance.Currencies.Read();
    }
}
