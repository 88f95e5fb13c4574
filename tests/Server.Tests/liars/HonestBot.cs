using Server;

/// <summary>
/// Plays as well as the rules allow: a run as soon as there is stamina, all that its floors may hold, each stage in
/// turn. Nobody can own more than it has earned in the same hours.
/// </summary>
class HonestBot(HttpClient http, int number, Content content)
{
    const string AnyItem = "stone_shard";
    const int RunsATime = 10,
        LessonFloors = 20;

    static readonly IReadOnlyList<string> _currencies =
    [
        "StarGem",
        "CrystalStone",
        "StarSeed",
        "Grindstone",
        "PhantasmStone",
    ];
    static readonly IReadOnlyList<string> _collected =
    [
        "crystalFragments",
        "universalFragment",
        "eventCoin",
        .. Grades.Select(grade => "equipmentFragment" + grade),
    ];
    static readonly IReadOnlyList<string> _food = ["preservedFood", "chocolate"];

    readonly Economy _rules = content.Get<Economy>(Economy.ResourceName);
    readonly List<(CampaignStageRoute Route, int Floors, int StarSeeds)> _stages = [.. StagesOf(content)];
    readonly HashSet<string> _isNoItem = [];
    long _found;
    int _keys,
        _cleared,
        _floors,
        _allFloors,
        _starSeeds;
    string? _run;

    public TestPlayer Player { get; private set; } = new(http);

    /// <summary>All that it ever had, by name.</summary>
    public Dictionary<string, long> Earned { get; } = [];

    /// <summary>Each is a limit that an honest player has met.</summary>
    public List<string> Refusals { get; } = [];

    public List<string> Runs { get; } = [];

    static string[] Grades => ["Normal", "Advanced", "Rare", "Epic", "Legend"];

    public async Task SignIn() => Player = await TestPlayer.SignIn(http, number);

    public async Task Begin()
    {
        await SignIn();
        foreach ((string what, long count) in await Own())
            Earned[what] = count;
        // It brings a letter, which nobody gets by lying twice.
        await Player.Ask<TutorialSetDoneResponse>("tutorialSetCampWakeUpDone");
        _isNoItem.UnionWith(Earned.Keys);
        Earned["levels"] = _rules.permanentLevels;
    }

    public async Task BeginDay()
    {
        // At the latest once he has come far enough, each day brings them.
        foreach ((string key, int count) in _rules.dailyKeys)
            Earned[key] = Math.Max(Earned.GetValueOrDefault(key), count);
        await Dig();
        await Refill("ad", 10);
        for (int i = 0; i < 5; i++)
        {
            await Change("StarGem", -30, "SatietyCharge");
            await Refill("gem", 10);
        }
        foreach (string food in _food)
            await Change(food, Limit(food).aDay);
        await Change("preservedFood", -Limit("preservedFood").aDay, "collection_use");
        await Refill("item_preserved_food", 50 * Limit("preservedFood").aDay);
        await TakeGifts();
    }

    /// <summary>All that the server gives by itself, and what can be had for it.</summary>
    public async Task TakeGifts()
    {
        await Player.Ask<MembershipEnsureDailyMailResponse>("gameMembershipEnsureDailyMail");
        foreach (MailboxBackendEntry mail in (await Player.Ask<MailListResponse>("mailListMailbox")).entries)
        foreach (
            MailGrantedRewardDto gift in (
                await Player.Ask<MailClaimResponse>(
                    "gameMailClaimMail",
                    new MailClaimRequest { mailId = mail.mailId, idempotencyKey = Key("mail") }
                )
            ).rewards
        )
            Add(gift.itemId, gift.count);
        foreach (
            DailyStatusEntryFb season in (await Player.Ask<DailyOverviewResponse>("dailyGetOverview")).seasons.Where(
                static season => season.canClaimToday
            )
        )
        {
            DailyClaimResponse gift = await Player.Ask<DailyClaimResponse>(
                "dailyClaimReward",
                new DailyClaimRequest
                {
                    seasonId = season.seasonId,
                    day = season.currentDay,
                    idempotencyKey = Key("gift"),
                }
            );
            Expect(gift.ok, gift.error);
            foreach (DailyRewardEntryFb reward in gift.rewards)
                Add(reward.itemId, reward.count);
        }
        Dictionary<string, long> own = await Own();
        if (own["chocolate"] + own["timed_chocolate"] is > 0 and var chocolates)
            await Player.Ask<ChocolateUseResponse>(
                "walletUseChocolate",
                new ChocolateUseRequest
                {
                    count = (int)chocolates,
                    mode = "auto",
                    idempotencyKey = Key("eat"),
                }
            );
        await Exchange();
    }

    /// <summary>False without stamina.</summary>
    public async Task<bool> Enter()
    {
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
        Expect(start.ok, start.error);
        Runs.Add(_run);
        return true;
    }

    /// <summary>The run that was entered is over.</summary>
    public async Task Leave()
    {
        if (_run is not { } run)
            return;
        _run = null;
        (CampaignStageRoute route, int floors, int starSeeds) = Next;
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
        if (++_cleared <= _stages.Count)
            Add("stages", 1);
        _floors += floors;
        _starSeeds += starSeeds;
        if (Runs.Count % RunsATime == 0)
            await TellFinds();
    }

    /// <summary>With the best luck: each pickaxe sets off all bombs of a floor, and no rock is empty.</summary>
    public async Task Dig()
    {
        int pickaxes =
                (
                    await Player.Ask<HiddenMineStateResponse>(
                        "stoneHiddenMineSeedIfEmpty",
                        new HiddenMineSeedIfEmptyRequest()
                    )
                ).goldenPickaxe,
            grindstone = 0,
            shards = 0;
        HiddenMineStateResponse mine = await Player.Ask<HiddenMineStateResponse>(
            "stoneHiddenMineSpendPickaxe",
            new HiddenMineSpendPickaxeRequest { amount = pickaxes, idempotencyKey = Key("dig") }
        );
        int memberFrom = _rules.memberships.Find(static one => one.id == Membership.Mining).fromMineFloor;
        for (; pickaxes > 0; pickaxes--)
        {
            HiddenMineRewardRow floor = content
                .Get<StoneSettings>(StoneSettings.ResourceName)
                .HiddenMineRewards.GetRowForFloor(mine.floorProgress);
            int rocks = MineRules.DropsOnFloor * (mine.floorProgress + 1 >= memberFrom ? 2 : 1);
            grindstone += rocks * floor.InRock(ItemIDType.Grindstone);
            shards += rocks * floor.InRock(ItemIDType.StoneShard);
            mine = await Player.Ask<HiddenMineStateResponse>(
                "stoneHiddenMineClearFloor",
                new HiddenMineClearFloorRequest { expectedFloor = mine.floorProgress, idempotencyKey = Key("floor") }
            );
            Expect(mine.ok, mine.error);
        }
        await Change("Grindstone", grindstone, MineRules.Found);
        Add(AnyItem, shards);
        await Player.Ask<InventoryResponse>(
            "gameInventoryGrantItems",
            new InventoryGrantRequest
            {
                grants = [new() { itemId = AnyItem, count = shards }],
                reason = MineRules.Found,
                idempotencyKey = Key("shards"),
            }
        );
    }

    /// <summary>Everything that there was, of several runs at a time, as a device does that had no line.</summary>
    public async Task TellFinds()
    {
        if (_floors == 0)
            return;
        (int floors, int starSeeds) = (_floors, _starSeeds);
        (_floors, _starSeeds) = (0, 0);
        foreach (string thing in _currencies.Concat(_collected))
            await Change(thing, Limit(thing).aFloor * floors + (thing == "StarSeed" ? starSeeds : 0));
        foreach (string grade in Grades)
        {
            WalletConvertEquipmentFragmentsResponse boxes = await Player.Ask<WalletConvertEquipmentFragmentsResponse>(
                "walletConvertEquipmentFragments",
                new WalletConvertEquipmentFragmentsRequest
                {
                    field = "equipmentFragment" + grade,
                    consumeCount = Limit("").aFloor * floors,
                    idempotencyKey = Key("convert"),
                }
            );
            Expect(boxes.ok, boxes.error);
            Add(boxes.grantedUnknownEquipmentItemId, boxes.grantedCount);
        }
        // Any other may be found as often.
        await Player.Ask<InventoryResponse>(
            "gameInventoryGrantItems",
            new InventoryGrantRequest
            {
                grants = [new() { itemId = AnyItem, count = Limit("").aFloor * floors }],
                idempotencyKey = Key("items"),
            }
        );
        _found += Limit("").aFloor * floors;
        await ClaimAchievements(_allFloors += floors);
        await Exchange();
    }

    /// <summary>With as much on each floor as there can be, those of the first lessons too.</summary>
    async Task ClaimAchievements(int floors)
    {
        List<AchievementProgressEntryFb> counted =
        [
            .. content
                .Get<AchievementList>(AchievementList.ResourceName)
                .achievements.Where(static one => one.onAFloor > 0)
                .Select(one => new AchievementProgressEntryFb
                {
                    triggerType = (int)one.counts,
                    progress = one.onAFloor * (floors + LessonFloors),
                }),
        ];
        AchievementStateResponse answer = await Player.Ask<AchievementStateResponse>(
            "gameAchievementClaimAll",
            new AchievementClaimAllRequest { idempotencyKey = Key("achievements"), progressEntries = counted }
        );
        Add("StarGem", answer.grantedRewards.Sum(static reward => reward.amount));
    }

    /// <summary>The most that anybody can own of it.</summary>
    public long Most(string what) => Earned.GetValueOrDefault(what) + (_isNoItem.Contains(what) ? 0 : _found);

    /// <summary>What the server says that it owns now.</summary>
    public async Task<Dictionary<string, long>> Own()
    {
        var own = new Dictionary<string, long>();
        foreach (WalletBalanceEntry entry in (await Player.Ask<WalletBalancesResponse>("walletGetBalances")).entries)
            own[entry.currency] = entry.amount;
        foreach (InventoryEntry entry in (await Player.Ask<InventoryResponse>("inventoryGetInventory")).entries)
            own[entry.itemId] = entry.count;
        own["timed_chocolate"] = (
            await Player.Ask<InventoryResponse>("inventoryGetInventory")
        ).timedChocolateBatches.Sum(static batch => (long)batch.count);
        WalletPersistentStateResponse state = await Player.Ask<WalletPersistentStateResponse>(
            "walletGetPersistentState"
        );
        foreach (string thing in _collected.Concat(_food))
            own[thing] = (int)typeof(WalletPersistentStateResponse).GetField(thing).GetValue(state);
        own["levels"] = state.permanentLevels.Sum(stat => stat.level);
        WalletSatietyResponse keys = await Player.Ask<WalletSatietyResponse>("walletGetSatiety");
        own["goldenKey"] = keys.goldenKey;
        own["dimensionKey"] = keys.dimensionKey;
        own["rootKey"] = keys.rootKey;
        own["stages"] = (
            await Player.Ask<CampaignGetProgressResponse>("gameCampaignGetProgress")
        ).campaignProgress.tracks.Sum(track => track.highestClearedStageIndex + 1);
        return own;
    }

    /// <summary>All that the day still allows, as far as it can be paid.</summary>
    async Task Exchange()
    {
        foreach (
            ShopExchangeShopPageFb page in (
                await Player.Ask<ShopExchangeShopConfigResponse>(
                    "gameShopGetExchangeShopConfig",
                    new ShopExchangeShopConfigRequest()
                )
            ).pages
        )
        foreach (ShopExchangeShopItemFb gain in page.rewardItems.Where(static gain => gain.canPurchase))
        {
            ShopExecuteExchangeResponseFb answer = await Player.Ask<ShopExecuteExchangeResponseFb>(
                "gameShopExecuteExchange",
                new ShopExecuteExchangeRequestFb
                {
                    exchangeId = gain.exchangeId,
                    quantity = gain.remainingPurchaseCount,
                    idempotencyKey = Key("exchange"),
                }
            );
            if (answer.ok)
                Add(gain.itemKey, (long)gain.amount * gain.remainingPurchaseCount);
        }
    }

    string Key(string what) => $"{what} {_keys++}";

    /// <summary>When all is cleared, the one that pays best.</summary>
    (CampaignStageRoute Route, int Floors, int StarSeeds) Next =>
        _cleared < _stages.Count ? _stages[_cleared] : _stages.MaxBy(stage => stage.StarSeeds);

    static IEnumerable<(CampaignStageRoute, int, int)> StagesOf(Content content)
    {
        foreach (Chapter chapter in content.All<Chapter>())
        foreach (CampaignDifficulty difficulty in Enum.GetValues<CampaignDifficulty>())
        {
            int index = 0,
                normal = chapter.normalStageBlocks.Sum(block => block.stages.Count);
            foreach (Stage stage in chapter.BlocksOf(difficulty).SelectMany(block => block.stages))
            {
                int order = StarSeedReward.Order(difficulty, index, normal, 0, 0, 0);
                yield return (
                    new()
                    {
                        chapterId = chapter.chapterId,
                        difficulty = difficulty,
                        stageIndex = index++,
                    },
                    stage.totalFloors,
                    StarSeedReward.Amount(order, stage.totalFloors, 1, 1)
                );
            }
        }
    }

    GainRule Limit(string what) => _rules.gains.First(rule => rule.Fits(what, "found"));

    async Task<long> Gems() =>
        (await Player.Ask<WalletBalancesResponse>("walletGetBalances"))
            .entries.First(entry => entry.currency == "StarGem")
            .amount;

    async Task Change(string what, int delta, string reason = "found")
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
        Expect(isDone, $"{what} {delta} {reason}");
        Add(what, Math.Max(0, delta));
    }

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

    void Add(string what, long count) => Earned[what] = Earned.GetValueOrDefault(what) + count;

    void Expect(bool isGranted, string what)
    {
        if (!isGranted)
            Refusals.Add(what);
    }
}
