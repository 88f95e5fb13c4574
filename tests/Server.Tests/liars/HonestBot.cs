/*
 * Plays by the rules through the server's own functions and keeps a ledger of all that could be
 * earned that way, which the tests hold against what another account owns. Begin takes the opening
 * balance, BeginDay uses up the daily allowances, and then Enter and Leave alternate, one pair for
 * each run. Leave only counts floors; TellFinds turns them into reported finds, after every tenth
 * run and whenever a caller asks for it. Most reads the ledger, and Own asks the server for the
 * real holdings under the same names. The gifts and the mine book into the same ledger through Add
 * and Change.
 */
using Server;

/// <summary>
/// Plays as well as the rules allow: a run as soon as there is stamina, all that its floors may hold, each stage in
/// turn. Nobody can own more than it has earned in the same hours.
/// </summary>
class HonestBot(HttpClient http, int number, Content content)
{
    /// <summary>A thing that no rule names, so that it may be found as often as all such things together.</summary>
    public const string AnyItem = "stone_shard";

    /// <summary>
    /// RunsATime is how many runs pass between two reports of finds. LessonFloors is added to the
    /// floors played when achievements are claimed.
    /// </summary>
    const int RunsATime = 10,
        LessonFloors = 20;

    /// <summary>
    /// Change picks the server function by this list: a name in it is a wallet currency, any other
    /// name is sent as a field of the persistent state.
    /// </summary>
    static readonly IReadOnlyList<string> _currencies =
    [
        "StarGem",
        "CrystalStone",
        "StarSeed",
        "Grindstone",
        "PhantasmStone",
    ];
    /// <summary>
    /// Each name must also be a public int field of WalletPersistentStateResponse, because Own
    /// reads them by reflection.
    /// </summary>
    static readonly IReadOnlyList<string> _collected =
    [
        "crystalFragments",
        "universalFragment",
        "eventCoin",
        .. Grades.Select(grade => "equipmentFragment" + grade),
    ];
    /// <summary>
    /// Read by Own like the collected things, but gained once a day in BeginDay and not by the
    /// floor.
    /// </summary>
    static readonly IReadOnlyList<string> _food = ["preservedFood", "chocolate"];

    readonly Economy _rules = content.Get<Economy>(Economy.ResourceName);
    /// <summary>
    /// Built once, in the order in which the stages are played; _cleared is the index into it.
    /// </summary>
    readonly List<(CampaignStageRoute Route, int Floors, int StarSeeds)> _stages = [.. StagesOf(content)];
    /// <summary>
    /// Names for which Most does not add _found. Filled once in Begin and left alone afterwards.
    /// </summary>
    readonly HashSet<string> _noItems = [];
    /// <summary>
    /// Sum of all AnyItem finds told so far by TellFinds. It is kept out of Earned, because it may
    /// stand for any item and not for that one alone.
    /// </summary>
    long _found;
    /// <summary>
    /// _floors and _starSeeds wait for the next report and go back to zero with it. _allFloors
    /// grows by the floors of each report and is never reset.
    /// </summary>
    int _keys,
        _cleared,
        _floors,
        _allFloors,
        _starSeeds;
    /// <summary>
    /// Id of the run between Enter and Leave, null outside of one.
    /// </summary>
    string? _run;

    public TestPlayer Player { get; private set; } = new(http);
    /// <summary>
    /// Made on first use, since a property initializer cannot hand over this.
    /// </summary>
    public BotGifts Gifts => field ??= new(this);
    public BotMine Mine => field ??= new(this, content);

    /// <summary>All that it ever had, by name.</summary>
    public Dictionary<string, long> Earned { get; } = [];

    /// <summary>Each is a limit that an honest player has met.</summary>
    public List<string> Refusals { get; } = [];

    /// <summary>
    /// Ids in the order of entering. Their count decides when finds are told, and a liar picks from
    /// them.
    /// </summary>
    public List<string> Runs { get; } = [];

    /// <summary>The next stage; when all are cleared, the one that pays best.</summary>
    (CampaignStageRoute Route, int Floors, int StarSeeds) Next =>
        _cleared < _stages.Count ? _stages[_cleared] : _stages.MaxBy(stage => stage.StarSeeds);

    static string[] Grades => ["Normal", "Advanced", "Rare", "Epic", "Legend"];

    /// <summary>
    /// Replaces Player by a freshly signed-in one, so callers should read the property again and
    /// not hold on to an old player. The tests repeat this after they move the clock.
    /// </summary>
    public async Task SignIn() => Player = await TestPlayer.SignIn(http, number);

    /// <summary>
    /// Must run before the first day. The ledger starts from what the server reports for the
    /// account, so that things given at the start are not taken for unearned ones.
    /// </summary>
    public async Task Begin()
    {
        await SignIn();
        foreach ((string what, long count) in await Own())
            Earned[what] = count;
        // The lesson brings a letter. Nobody gets a second one by lying.
        await Player.Ask<TutorialSetDoneResponse>("tutorialSetCampWakeUpDone");
        // At this point the keys are just the names from Own: currencies, counters and the items
        // already in the bag. An item that first turns up later is missing here and may therefore
        // reach the whole of _found.
        _noItems.UnionWith(Earned.Keys);
        // Overwrites the levels owned now by the number from the rules, which makes that number
        // the ceiling for the sum of levels.
        Earned["levels"] = _rules.permanentLevels;
    }

    /// <summary>
    /// Uses up what the day allows before the first run. Food is gained before it is used, and the
    /// gifts come last, so that the chocolate gained here is eaten there.
    /// </summary>
    public async Task BeginDay()
    {
        // Each day brings these keys, at the latest once he has come far enough.
        foreach ((string key, int count) in _rules.dailyKeys)
            Earned[key] = Math.Max(Earned.GetValueOrDefault(key), count);
        // The mine has its own pickaxes and needs no stamina from the refills below.
        await Mine.Dig();
        await Refill("ad", Limit("satiety", "ad").aDay);
        GainRule bought = Limit("satiety", "gem");
        // Pays first and refills afterwards, once for each purchase the rule allows. The negative
        // change lowers nothing in Earned, as Change books gains only.
        for (int i = 0; i < bought.TimesADay; i++)
        {
            await Change("StarGem", -bought.price, "SatietyCharge");
            await Refill("gem", bought.gives);
        }
        foreach (string food in _food)
            await Change(food, Limit(food).aDay);
        await Change("preservedFood", -Limit("preservedFood").aDay, "collection_use");
        // All the food goes in one refill: if one piece gives 20 and the day allows 3, this asks
        // for 60.
        await Refill(
            "item_preserved_food",
            Limit("satiety", "item_preserved_food").gives * Limit("preservedFood").aDay
        );
        await Gifts.Take();
    }

    /// <summary>False without stamina.</summary>
    public async Task<bool> Enter()
    {
        // Asks the server and keeps no count of its own, so stamina that came back with time is
        // seen as well.
        if ((await Player.Ask<WalletSatietyResponse>("walletGetSatiety")).satiety < _rules.stamina.runCost)
            return false;
        _run = Key("run");
        CampaignStartRunResponse start = await Player.Ask<CampaignStartRunResponse>(
            "gameCampaignStartRun",
            new CampaignStartRunRequest
            {
                route = Next.Route,
                amount = _rules.stamina.runCost,
                clientRunId = _run,
                idempotencyKey = Key("start"),
            }
        );
        // A refused start is noted, but the run still counts as entered and Leave will report it.
        Expect(start.ok, start.error);
        Runs.Add(_run);
        return true;
    }

    /// <summary>The run that was entered is over.</summary>
    public async Task Leave()
    {
        // Lets the caller leave after each round without asking whether Enter succeeded.
        if (_run is not { } run)
            return;
        _run = null;
        (CampaignStageRoute route, int floors, int starSeeds) = Next;
        // The pay for clearing is measured, not computed: the balance before is taken off the
        // balance after. Nothing else may change the gems between the two readings.
        long gems = await Gems();
        CampaignConfirmClearResponse clear = await Player.Ask<CampaignConfirmClearResponse>(
            "gameCampaignConfirmClear",
            new CampaignConfirmClearRequest
            {
                runId = run,
                route = route,
                metrics = new() { metricsComplete = true, bossDefeatElapsedMilliseconds = 1 },
            }
        );
        Expect(clear.ok, clear.error);
        Add("StarGem", await Gems() - gems);
        // Next depends on this counter, so it goes up only after the route, floors and star seeds
        // of this run were read from Next.
        _cleared++;
        // Replays add no stage. With 2 stages, the first and second clear count, and the third
        // makes _cleared 3 and adds nothing.
        if (_cleared <= _stages.Count)
            Add("stages", 1);
        _floors += floors;
        _starSeeds += starSeeds;
        // Runs counts entered runs, so this falls on the 10th, the 20th and so on. A remainder
        // stays untold until somebody calls TellFinds.
        if (Runs.Count % RunsATime == 0)
            await TellFinds();
    }

    /// <summary>Tells of all finds of several runs at once, as a device does that had no line.</summary>
    public async Task TellFinds()
    {
        // Without new floors there is nothing to tell, and no achievements or exchange are tried
        // either.
        if (_floors == 0)
            return;
        int floors = _floors,
            starSeeds = _starSeeds;
        // Cleared before the first request, so that the floors taken here are told once.
        _floors = 0;
        _starSeeds = 0;
        // Limit times floors: at 2 a floor, 30 floors report 60. Star seeds also get the sum of
        // the stage rewards gathered by Leave.
        foreach (string thing in _currencies.Concat(_collected))
            await Change(thing, Limit(thing).aFloor * floors + (thing == "StarSeed" ? starSeeds : 0));
        foreach (string grade in Grades)
        {
            // Follows the loop above, because the fragments to convert were reported there. The
            // amount comes from the limit for AnyItem, not from that of the fragment.
            WalletConvertEquipmentFragmentsResponse boxes = await Player.Ask<WalletConvertEquipmentFragmentsResponse>(
                "walletConvertEquipmentFragments",
                new WalletConvertEquipmentFragmentsRequest
                {
                    field = "equipmentFragment" + grade,
                    consumeCount = Limit(AnyItem).aFloor * floors,
                    idempotencyKey = Key("convert"),
                }
            );
            Expect(boxes.ok, boxes.error);
            // The server names the item it grants, so the ledger uses that name and count.
            Add(boxes.grantedUnknownEquipmentItemId, boxes.grantedCount);
        }
        await Player.Ask<InventoryResponse>(
            "gameInventoryGrantItems",
            new InventoryGrantRequest
            {
                grants = [new() { itemId = AnyItem, count = Limit(AnyItem).aFloor * floors }],
                idempotencyKey = Key("items"),
            }
        );
        // At 3 a floor, 40 floors add 120. Most then allows 120 more of each item that was not
        // there at Begin, since nobody knows which items another player chose to find.
        _found += Limit(AnyItem).aFloor * floors;
        // Has to come before the achievements, which are claimed from the total.
        _allFloors += floors;
        await ClaimAchievements();
        // The finds just reported may pay for offers that were too dear before.
        await Gifts.Exchange();
    }

    /// <summary>How many of the thing anybody can own at most.</summary>
    public long Most(string what) => Earned.GetValueOrDefault(what) + (_noItems.Contains(what) ? 0 : _found);

    /// <summary>What the server says that it owns now.</summary>
    public async Task<Dictionary<string, long>> Own()
    {
        // One flat table out of five answers. A name written later replaces an earlier one, so the
        // names in Earned must match these for Most to compare the same things.
        var own = new Dictionary<string, long>();
        foreach (WalletBalanceEntry entry in (await Player.Ask<WalletBalancesResponse>("walletGetBalances")).entries)
            own[entry.currency] = entry.amount;
        InventoryResponse bag = await Player.Ask<InventoryResponse>("inventoryGetInventory");
        foreach (InventoryEntry entry in bag.entries)
            own[entry.itemId] = entry.count;
        // Batches are summed up under a name of their own, apart from plain chocolate.
        own["timed_chocolate"] = bag.timedChocolateBatches.Sum(static batch => (long)batch.count);
        WalletPersistentStateResponse state = await Player.Ask<WalletPersistentStateResponse>(
            "walletGetPersistentState"
        );
        // Fails at once when a name has no such public field or the field is no int, rather than
        // leaving the thing out.
        foreach (string thing in _collected.Concat(_food))
            own[thing] = (int)typeof(WalletPersistentStateResponse).GetField(thing).GetValue(state);
        own["levels"] = state.permanentLevels.Sum(stat => stat.level);
        WalletSatietyResponse keys = await Player.Ask<WalletSatietyResponse>("walletGetSatiety");
        own["goldenKey"] = keys.goldenKey;
        own["dimensionKey"] = keys.dimensionKey;
        own["rootKey"] = keys.rootKey;
        // The index counts from zero, hence the addition: a highest index of 4 means 5 stages.
        own["stages"] = (
            await Player.Ask<CampaignGetProgressResponse>("gameCampaignGetProgress")
        ).campaignProgress.tracks.Sum(track => track.highestClearedStageIndex + 1);
        return own;
    }

    /// <summary>
    /// The counter is shared by all words and goes up with each call, as in "mail 0", "gift 1",
    /// "mail 2". No two requests of one bot get the same key from here.
    /// </summary>
    public string Key(string what) => $"{what} {_keys++}";

    public async Task Change(string what, int delta, string reason = "found")
    {
        bool isDone = _currencies.Contains(what)
            ? (
                await Player.Ask<WalletMutateCurrencyResponse>(
                    "gameWalletMutateCurrency",
                    new WalletMutateCurrencyRequest
                    {
                        currency = what,
                        delta = delta,
                        reason = reason,
                        idempotencyKey = Key("change"),
                    }
                )
            ).ok
            : (
                await Player.Ask<WalletPersistentStateResponse>(
                    "gameWalletMutatePersistentCurrency",
                    new WalletMutatePersistentCurrencyRequest
                    {
                        field = what,
                        delta = delta,
                        reason = reason,
                        idempotencyKey = Key("collect"),
                    }
                )
            ).ok;
        // Change does not throw on a refusal. The day and the mine tests check that the honest bot
        // has none, which is what makes its booked gains real ones.
        Expect(isDone, $"{what} {delta} {reason}");
        // A delta of 30 books 30, and one of -30 books 0, since spending does not reduce what was
        // ever had.
        Add(what, Math.Max(0, delta));
    }

    public void Add(string what, long count) => Earned[what] = Earned.GetValueOrDefault(what) + count;

    public void Expect(bool isGranted, string what)
    {
        if (!isGranted)
            Refusals.Add(what);
    }

    /// <summary>Claims as if each floor had held as much as it can, those of the first lessons too.</summary>
    async Task ClaimAchievements()
    {
        // With onAFloor 4 and 30 floors told, progress is 4 * (30 + 20) = 200. Achievements that
        // no floor advances are left out.
        List<AchievementProgressEntryFb> counted =
        [
            .. content
                .Get<AchievementList>(AchievementList.ResourceName)
                .achievements.Where(static one => one.onAFloor > 0)
                .Select(one => new AchievementProgressEntryFb
                {
                    triggerType = (int)one.counts,
                    progress = one.onAFloor * (_allFloors + LessonFloors),
                }),
        ];
        AchievementStateResponse answer = await Player.Ask<AchievementStateResponse>(
            "gameAchievementClaimAll",
            new AchievementClaimAllRequest { idempotencyKey = Key("achievements"), progressEntries = counted }
        );
        // All rewards are booked as gems, whatever achievement they came from.
        Add("StarGem", answer.grantedRewards.Sum(static reward => reward.amount));
    }

    /// <summary>
    /// The order of the results is the order of play: each difficulty of a chapter, then the next
    /// chapter.
    /// </summary>
    static IEnumerable<(CampaignStageRoute, int, int)> StagesOf(Content content)
    {
        foreach (Chapter chapter in content.All<Chapter>())
        foreach (CampaignDifficulty difficulty in Enum.GetValues<CampaignDifficulty>())
        {
            // The index starts anew for each difficulty, as the route wants it. The number of
            // normal stages is always counted, since Order takes it for each difficulty.
            int index = 0,
                normal = chapter.normalStageBlocks.Sum(block => block.stages.Count);
            foreach (Stage stage in chapter.BlocksOf(difficulty).SelectMany(block => block.stages))
            {
                int order = StarSeedReward.Order(difficulty, index, normal, normalStart: 0, hardStart: 0, step: 0);
                yield return (
                    new()
                    {
                        chapterId = chapter.chapterId,
                        difficulty = difficulty,
                        stageIndex = index,
                    },
                    stage.totalFloors,
                    StarSeedReward.Amount(order, stage.totalFloors, multiplier: 1, scale: 1)
                );
                index++;
            }
        }
    }

    /// <summary>
    /// The first rule that fits wins, so the order of the rules matters. A thing without a rule
    /// throws here.
    /// </summary>
    GainRule Limit(string what, string reason = "found") => _rules.gains.First(rule => rule.Fits(what, reason));

    async Task<long> Gems() =>
        (await Player.Ask<WalletBalancesResponse>("walletGetBalances"))
            .entries.First(entry => entry.currency == "StarGem")
            .amount;

    /// <summary>
    /// Stamina is not booked in Earned; only a refusal leaves a trace.
    /// </summary>
    async Task Refill(string source, int amount)
    {
        WalletSatietyResponse answer = await Player.Ask<WalletSatietyResponse>(
            "gameWalletAddSatiety",
            new WalletAddSatietyRequest
            {
                amount = amount,
                source = source,
                idempotencyKey = Key("refill"),
            }
        );
        Expect(answer.ok, $"{source} {answer.error}");
    }
}
