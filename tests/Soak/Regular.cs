/*
 * Plays one account over many days by asking the server directly for most things and using the
 * game's managers for stones and Astra. The constructor starts the first game and takes the gifts
 * of the tutorial; after that the caller decides the order of gifts, spending, stones, seeds and
 * the next day. Clock, files and server live as long as this object, while the Driver is replaced
 * at each restart, so progress carries over but nothing taken from an old Driver may be kept.
 * Nearly everything goes through Ask, which turns a refusal into null, and through Until, which
 * steps the game while something is under way.
 */
using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>Somebody who comes every day: takes what is given, spends what he has and wears his best.</summary>
sealed class Regular : IDisposable
{
    /// <summary>
    /// In seconds of game time, not of the machine.
    /// </summary>
    const double LongestWaitSeconds = 120;
    /// <summary>
    /// Three of ten crystal stones go to heroes. MostTickets limits how many of each kind of ticket
    /// or box one call of Spend opens.
    /// </summary>
    const int StonesForHeroesOf10 = 3,
        MostTickets = 40;

    static readonly string[] _tickets =
    [
        "EquipmentTicketNormal",
        "EquipmentTicketAdvanced",
        "EquipmentTicketRare",
        "EquipmentTicketEpic",
    ];
    static readonly string[] _boxes =
    [
        "UnknownEquipmentNormal",
        "UnknownEquipmentAdvanced",
        "UnknownEquipmentRare",
        "UnknownEquipmentEpic",
    ];
    /// <summary>
    /// Each entry is one exchange of quantity 1, so an offer that stands here three times is asked
    /// for three times.
    /// </summary>
    static readonly string[] _offers =
    [
        "universal_phantasm_stone",
        "universal_phantasm_stone",
        "universal_crystal_stone",
        "universal_crystal_stone",
        "universal_crystal_stone",
    ];

    readonly Random _chance;
    readonly PlayerType _hero;
    readonly RestedClock _clock = new();
    readonly ForgetfulFiles _files = new();
    readonly OwnServer _server;
    /// <summary>
    /// Lives here and not in the Driver, so that the numbers go on after a restart and no key is
    /// used twice.
    /// </summary>
    int _keys;

    public Regular(Random chance, PlayerType hero)
    {
        (_chance, _hero, _server) = (chance, hero, new OwnServer(_clock, ServerContent.Read()));
        // Must come before the first Ask, which needs a Driver and a signed-in player.
        Start();
        Ask<GachaCharacterRollResponse>(
            "gachaGrantHeroPickUpTutorialReward",
            new GachaTutorialCharacterRewardRequest { idempotencyKey = Key() }
        );
        Ask<MailGrantSelfResponse>(
            "mailGrantSelf",
            new MailGrantSelfRequest { reasonCode = "tutorial_clear_bundle", idempotencyKey = Key() }
        );
        Task marked = _server.MarkDeveloper(AuthRuntimeContext.Instance.FirebaseUid);
        Until(() => marked.IsCompleted, "the developer");
    }

    /// <summary>
    /// Set by Start and replaced at each restart. The properties below look their manager up at
    /// each call for that reason.
    /// </summary>
    public GameDriver Driver { get; private set; } = null;
    public GameManager Game => Driver.Find<GameManager>();
    public SaveLoadDataManager Save => Driver.Find<SaveLoadDataManager>();
    /// <summary>
    /// The save holds the number of the stage counted from 0, so 4 means that 5 stages are cleared
    /// and -1 that none is. ClearTo takes the same 1 off again.
    /// </summary>
    public int Cleared => Save.Server.highestNormalStageCleared + 1;
    public float Power => Game.ActivePlayer?.AttributeSystem?.GetCombatPower() ?? 0;
    public int Wrong { get; private set; }

    public void Dispose()
    {
        // The log belongs to the Driver, so its errors must be taken before the Driver goes.
        TakeErrors();
        Driver.Dispose();
        _server.Dispose();
    }

    /// <summary>At ten in the morning of the next day.</summary>
    public void ComeTomorrow()
    {
        // Counted from the date in UTC: at 23:00 he rests 11 hours, at 02:00 he rests 32, since
        // the next day is meant even shortly after midnight.
        _clock.Rest(_clock.GetUtcNow().Date.AddDays(1).AddHours(10) - _clock.GetUtcNow().UtcDateTime);
        Restart();
    }

    public void Restart()
    {
        // The order keeps progress: three seconds let calls under way come to an end, then the
        // save is finished, then the errors are read, and only then is the game thrown away and a
        // new one started on the same files.
        Wait(3);
        Driver.FinishSaving();
        TakeErrors();
        Driver.Dispose();
        Start();
    }

    /// <summary>
    /// Asks for each gift whether or not there is one today. A refusal comes back as null and the
    /// next gift is tried.
    /// </summary>
    public void TakeGifts()
    {
        // The seasons tell which day is due, and only those that can be claimed today are asked
        // for.
        foreach (DailyStatusEntryFb season in Ask<DailyOverviewResponse>("dailyGetOverview", null)?.seasons ?? [])
            if (season.canClaimToday)
                Ask<DailyClaimResponse>(
                    "dailyClaimReward",
                    new DailyClaimRequest
                    {
                        seasonId = season.seasonId,
                        day = season.currentDay,
                        idempotencyKey = Key(),
                    }
                );
        Ask<MembershipClaimDailyStarGemResponse>(
            "gameMembershipClaimDailyStarGem",
            new MembershipClaimDailyStarGemRequest { idempotencyKey = Key() }
        );
        Ask<GachaRollResponse>(
            "gachaRoll",
            new GachaRollRequest
            {
                isFree = true,
                count = 1,
                category = "All",
                idempotencyKey = Key(),
            }
        );
        Ask<EventShellClaimDailyBonusResponse>(
            "eventShellClaimDailyBonus",
            new EventShellClaimDailyBonusRequest { idempotencyKey = Key() }
        );
        // An empty mailbox or a refused list skips the claim, since there would be no ids to send.
        if (Ask<MailListResponse>("mailListMailbox", null)?.entries is { Count: > 0 } letters)
            Ask<MailClaimAllResponse>(
                "gameMailClaimAll",
                new MailClaimAllRequest { mailIds = [.. letters.Select(one => one.mailId)], idempotencyKey = Key() }
            );
        foreach (PassItemFb pass in Ask<PassListResponse>("gamePassGetList", new PassListRequest())?.seasons ?? [])
            Ask<PassClaimAllResponse>(
                "gamePassClaimAll",
                new PassClaimAllRequest { passId = pass.passId, idempotencyKey = Key() }
            );
        Ask<AchievementStateResponse>(
            "gameAchievementClaimAll",
            new AchievementClaimAllRequest { idempotencyKey = Key() }
        );
        // Comes before the milestones below, so that stars won here already count for them.
        var stages = new StageChoice { Catalog = Driver.Find<StageManager>().CampaignCatalog };
        if (stages.Begin())
            Until(CampaignAllClear.Take(stages, static _ => { }), "the stars of stages that are no match for him");
        // Goes through the milestones in the order of the catalog and stops at the first that
        // isn't answered with ok, so those behind it aren't tried.
        foreach (
            CampaignStarRewardMilestoneDefinition milestone in Driver
                .Find<StageManager>()
                .CampaignCatalog.starRewardMilestones
        )
            if (
                Ask<CampaignClaimStarRewardsResponse>(
                    "campaignClaimStarRewards",
                    new CampaignClaimStarRewardsRequest { rewardIds = [milestone.rewardId], idempotencyKey = Key() }
                )
                is not { ok: true }
            )
                break;
    }

    /// <summary>
    /// The order is that of the goods: exchanges and gems bring stones, stones bring heroes,
    /// tickets and boxes bring pieces, and pieces are merged before the best are worn. Most loops
    /// have no count of their own and end when the server refuses.
    /// </summary>
    public void Spend()
    {
        foreach (string offer in _offers)
            Ask<ShopExecuteExchangeResponseFb>(
                "gameShopExecuteExchange",
                new ShopExecuteExchangeRequestFb
                {
                    exchangeId = offer,
                    pageId = "universal-fragments",
                    quantity = 1,
                    idempotencyKey = Key(),
                }
            );
        // The price comes from the game's own economy, where First throws if crystal stones aren't
        // on sale.
        int price = Driver
            .Content.Get<Economy>(Economy.ResourceName)
            .shop.First(good => good.item == ItemIDType.CrystalStone)
            .gems;
        // Whole division buys as many as the gems allow: 950 gems at a price of 300 would give 3
        // stones. With less than one price in the purse nothing is asked.
        if (Balance("StarGem") / price is > 0 and var stones)
            Ask<WalletBuyShopItemResponse>(
                "walletBuyShopItemSecure",
                new WalletBuyShopItemRequest
                {
                    itemType = "CrystalStone",
                    quantity = (int)stones,
                    idempotencyKey = Key(),
                }
            );
        // Multiplied before it is divided, so that small numbers keep their share: 25 stones give
        // 7 for heroes, while 3 stones give 0. One call takes 10 at most.
        int forHeroes = (int)Balance("CrystalStone") * StonesForHeroesOf10 / 10;
        if (forHeroes > 0)
            Ask<GachaCharacterRollResponse>(
                "gameGachaRollCharacter",
                new GachaCharacterRollRequest { count = Math.Min(10, forHeroes), idempotencyKey = Key() }
            );
        // All that is left goes into rolls of up to 10. The balance is read anew each round, so
        // the loop ends on an empty purse as well as on a refusal, which would otherwise repeat
        // forever.
        while (
            (int)Balance("CrystalStone") is > 0 and var left
            && Ask<GachaRollResponse>(
                "gachaRoll",
                new GachaRollRequest
                {
                    count = Math.Min(10, left),
                    category = "All",
                    idempotencyKey = Key(),
                }
            )
                is { ok: true }
        ) { }
        // Opens one at a time because the number he owns isn't looked up; the first refusal means
        // there are no more to open, and MostTickets ends it at 40.
        foreach (string ticket in _tickets)
            for (
                int i = 0;
                i < MostTickets
                    && Ask<GachaOpenEquipmentTicketResponse>(
                        "gachaOpenEquipmentTicket",
                        new GachaOpenEquipmentTicketRequest
                        {
                            ticketItemType = ticket,
                            count = 1,
                            idempotencyKey = Key(),
                        }
                    )
                        is { ok: true };
                i++
            ) { }
        // The same for the boxes, with the limit counted for each kind.
        foreach (string box in _boxes)
            for (
                int i = 0;
                i < MostTickets
                    && Ask<GachaOpenUnknownEquipmentResponse>(
                        "gachaOpenUnknownEquipment",
                        new GachaOpenUnknownEquipmentRequest
                        {
                            unknownItemType = box,
                            count = 1,
                            idempotencyKey = Key(),
                        }
                    )
                        is { ok: true };
                i++
            ) { }
        // Each type is tried without looking at what he owns. A refused unlock does no harm, and a
        // hero is raised again and again until the server says no.
        for (int type = 0; type < (int)PlayerType.Total; type++)
        {
            Ask<CharactersAuthorityResponse>(
                "gameCharactersUnlock",
                new CharactersTypeRequest { characterType = type, idempotencyKey = Key() }
            );
            while (
                Ask<CharactersAuthorityResponse>(
                    "gameCharactersBreakthrough",
                    new CharactersTypeRequest { characterType = type, idempotencyKey = Key() }
                )
                    is { ok: true }
            ) { }
        }
        // Merge does one merge at a time and reads the pieces again on each call.
        while (Merge()) { }
        // In each slot the piece of the highest worth is put on, unless it is the one he wears.
        // This comes after the merging, which uses up pieces and makes better ones.
        foreach (
            IGrouping<EquipmentType, EquipmentEntryFb> slot in Pieces()
                .GroupBy(piece => EquipmentKind.Of(piece.itemId).Slot)
        )
            if (slot.MaxBy(Worth) is { equippedSlot: "" } best)
                Ask<EquipmentMutationResponse>(
                    "equipmentEquip",
                    new EquipmentEquipRequest
                    {
                        instanceId = best.instanceId,
                        slot = $"{slot.Key}",
                        idempotencyKey = Key(),
                    }
                );
        // Raises the lowest slot by one and reads the levels again, so that the four stay close
        // together. Levels of 3, 2, 2 and 3 raise the necklace first and then the ring, since the
        // first of equal ones is taken.
        while (
            Ask<EquipmentUpgradeResponse>(
                "equipmentUpgrade",
                new EquipmentUpgradeRequest
                {
                    slot = SlotLevels().MinBy(slot => slot.Level).Name,
                    delta = 1,
                    idempotencyKey = Key(),
                }
            )
                is { ok: true }
        ) { }
    }

    /// <summary>The rarest ones. He breaks the others.</summary>
    public void WearStones()
    {
        StoneManager stones = Driver.Find<StoneManager>();
        // An unlocked slot gets the rarest stone of the bag if it is empty or holds a less rare
        // one. With an empty bag MaxBy gives null and the slot stays as it is.
        for (int slot = 0; slot < StoneManager.EquipSlotCount; slot++)
            if (
                stones.IsEquipSlotUnlocked(slot)
                && stones.Inventory.MaxBy(static stone => stone.CurrentRarity) is { } best
                && (stones.GetEquipped(slot) is not { } set || set.CurrentRarity < best.CurrentRarity)
            )
                stones.Equip(best, slot);
        // The changes must have reached the server before the next line, so that it knows which
        // stones are worn when the rest is broken up.
        Until(stones.FlushPendingMutationsAsync(5000), "the stones");
        // The numbers are values of ItemRarity. The shards this brings pay for the refining below.
        Until(stones.DisassembleBatchAsync([0, 1, 2, 3, 4, 5]), "the broken stones");
        // The rarest stone comes first and may use up the shards. Ids are collected beforehand and
        // not stones, because Refine looks each stone up again after it has changed.
        foreach (
            string id in stones
                .EquippedSlots.OfType<StoneInstance>()
                .OrderByDescending(static stone => stone.CurrentRarity)
                .Select(static stone => stone.InstanceID)
                .ToArray()
        )
            while (Refine(stones, id)) { }
    }

    /// <summary>
    /// He keeps what the stone had unless the new options are better. False when he can't pay any more.
    /// </summary>
    bool Refine(StoneManager stones, string id)
    {
        if (!stones.TryGetByInstanceId(id, out StoneInstance? stone))
            return false;
        // A stone that can be promoted is promoted instead of rolled. The result decides whether
        // the loop goes on, so a failed promotion ends the work on this stone.
        if (stones.TryBuildPromoteNewOption(stone, out StoneSubOption more))
        {
            Task<bool> lifted = stones.PromoteAsync(id, more);
            Until(lifted, "the lifted stone");
            return lifted.Result;
        }
        // Priced without any locked option, and compared with the shards first, so that no charge
        // is sent that he can't pay.
        if (!StoneRerollCostTable.TryGetCost(stone.CurrentRarity, 0, out int price) || price > Save.Server.stoneShard)
            return false;
        // The price is paid before the new options are drawn, and it stays paid when he then keeps
        // the old ones.
        Task<int> paid = stones.RerollChargeAsync(id, 0, Key());
        Until(paid, "the price of a stone");
        // A result of 0 or less means that nothing was charged. The stone is looked up again, as
        // it may have changed while the charge was under way.
        if (
            paid.Result <= 0
            || !stones.TryGetByInstanceId(id, out stone)
            || !stones.TryBuildRerollPreview(stone, null, out List<StoneSubOption>? rolled)
        )
            return false;
        // An option counts twice its rarity, and attack or health adds 3. So attack at rarity 3 is
        // worth 9 and beats another kind at rarity 4 with 8. Equal sums keep the old options.
        if (rolled.Sum(Worth) > stone.SubOptions.Sum(Worth))
            Until(stones.RerollApplyAsync(id, null, rolled, null, Key()), "the new options of a stone");
        // True even when the old options stay: the shards have gone down, and so the calls come to
        // an end.
        return true;
    }

    /// <summary>Everybody likes attack and health.</summary>
    static int Worth(StoneSubOption option) =>
        (int)option.optionRarity * 2 + (option.statType is StatType.Attack or StatType.Hp ? 3 : 0);

    /// <summary>On attack and health in turn.</summary>
    public void SpendSeeds()
    {
        AstraManager astra = Driver.Find<AstraManager>();
        while (true)
        {
            // A milestone that waits to be acknowledged blocks the upgrades, so it is cleared
            // before the next one is tried.
            if (astra.IsUpgradeBlockedByMilestoneGate())
                astra.AcknowledgeCurrentMilestoneGate();
            // The lower of the two is raised, and attack when they are equal: from 5/5 to 6/5,
            // then to 6/6.
            AstraStatType stat = astra.AttackLevel <= astra.HpLevel ? AstraStatType.Attack : AstraStatType.Hp;
            if (!astra.CanExecuteUpgrade(stat))
                return;
            Task<bool> raised = astra.TryUpgradeStatAsync(stat);
            Until(() => raised.IsCompleted, "Astra");
            // A refused upgrade would be refused again in the next round, so it ends the loop.
            if (!raised.Result)
                return;
        }
    }

    /// <summary>Without having played for it.</summary>
    public void Give(string currency, int count) =>
        Ask<WalletMutateCurrencyResponse>(
            "gameWalletMutateCurrency",
            new WalletMutateCurrencyRequest
            {
                currency = currency,
                delta = count,
                reason = "cheat",
                idempotencyKey = Key(),
            }
        );

    /// <summary>
    /// Works as Give does, but names a field of the persistent state, which has a function of its
    /// own.
    /// </summary>
    public void GiveFragments(int count) =>
        Ask<WalletPersistentStateResponse>(
            "gameWalletMutatePersistentCurrency",
            new WalletMutatePersistentCurrencyRequest
            {
                field = "universalFragment",
                delta = count,
                reason = "cheat",
                idempotencyKey = Key(),
            }
        );

    /// <summary>Without having played them.</summary>
    public void ClearTo(int stage) =>
        Ask<MergeHighestNormalStageClearedResponse>(
            "saveMergeHighestNormalStageCleared",
            new MergeHighestNormalStageClearedRequest
            {
                highestNormalStageCleared = stage - 1,
                devCheatSetAuthority = true,
            }
        );

    /// <summary>One line: what he owns and how strong that makes him.</summary>
    public void Tell(int day, IReadOnlyList<string> runs)
    {
        // Null while no hero is active; the figures below are then 0.
        AttributeSystem? stats = Game.ActivePlayer?.AttributeSystem;
        // Several values are asked from the server while the line is built. A worn piece reads as
        // its rarity and tier, such as Rare+2, and an empty stone slot leaves an empty place.
        // Wrong holds the errors taken so far; those of the running game are added at the next
        // restart or at the end.
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    day,
                    cleared = Cleared,
                    stars = CampaignProgressService.GetTotalNormalStars(),
                    runs,
                    power = MathF.Round(stats?.GetCombatPower() ?? 0),
                    attack = MathF.Round(stats?.GetCalculateStat(StatType.Attack) ?? 0),
                    health = Game.ActivePlayer?.MaxHp,
                    astra = $"{Save.Server.astraAttackLevel}/{Save.Server.astraHpLevel}",
                    slots = string.Join('/', SlotLevels().Select(slot => slot.Level)),
                    worn = string.Join(
                        ' ',
                        Pieces()
                            .Where(piece => piece.equippedSlot.Length > 0)
                            .Select(piece => $"{(ItemRarity)piece.currentRarity}+{EquipmentKind.Of(piece.itemId).Tier}")
                    ),
                    heroes = string.Join(
                        ' ',
                        (
                            Ask<CharactersAuthorityResponse>("gameCharactersGetAuthority", null)?.characterProgress
                            ?? []
                        ).Select(hero => $"{(PlayerType)hero.type}")
                    ),
                    shards = Save.Server.stoneShard,
                    mine = HiddenMineLocalState.FloorProgress,
                    stones = string.Join(
                        ' ',
                        Driver.Find<StoneManager>().EquippedSlots.Select(static stone => $"{stone?.CurrentRarity}")
                    ),
                    purse = (Ask<WalletBalancesResponse>("walletGetBalances", null)?.entries ?? []).ToDictionary(
                        one => one.currency,
                        one => one.amount
                    ),
                    Wrong,
                }
            )
        );
    }

    /// <summary>
    /// The game moves only when it is stepped, so waiting means stepping until its own clock has
    /// reached the end.
    /// </summary>
    public void Wait(double seconds)
    {
        for (double end = Driver.Game.Clock.RealTime + seconds; Driver.Game.Clock.RealTime < end; )
            Driver.Step();
    }

    /// <summary>
    /// A task that failed counts as done too; whoever needs its outcome reads Result, which then
    /// throws.
    /// </summary>
    void Until(Task done, string where) => Until(() => done.IsCompleted, where);

    /// <summary>
    /// Looks before it steps, so what has already happened costs no step. After the longest wait it
    /// throws, and tells where the hero, the room and the popups stood.
    /// </summary>
    public void Until(Func<bool> happened, string where)
    {
        for (double latest = Driver.Game.Clock.RealTime + LongestWaitSeconds; !happened(); Driver.Step())
            if (Driver.Game.Clock.RealTime > latest)
                throw new TimeoutException(
                    $"no end: {where}, hero on {Game.ActivePlayer?.ThisGrid} in "
                        + $"{Game.CurrentRoom?.roomData?.PrefabName}, {Game.CurrentState}, "
                        + $"transition={Game.onTransition}, popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}"
                );
    }

    /// <summary>
    /// Leaves the game in camp with its data loaded, which the other methods rely on. The
    /// constructor and Restart both go through here.
    /// </summary>
    void Start()
    {
        // Files, server and clock are handed over again, which is what makes this the same player.
        // The seed comes from the one Random of this object, so a whole run follows from a single
        // seed.
        Driver = GameDriver.Start(
            "1.Game",
            seed: _chance.Next(),
            files: _files,
            server: new LastingServer(_server),
            wallClock: _clock
        );
        // Each game has a clock of its own, so the lasting one must be tied to the new one every
        // time.
        _clock.Follow(Driver.Game.Clock); // The server refuses what was won in no time.
        Driver.SignIn();
        // The managers are set up after signing in, since their data belong to the account.
        EquipmentManager.InstanceOrNone?.Initialize();
        StoneManager.InstanceOrNone?.Initialize();
        AstraManager.InstanceOrNone?.Initialize();
        // The pattern is false as long as there is no manager, so this waits for the manager as
        // well as for its first sync.
        Until(() => EquipmentManager.InstanceOrNone is { InitialEquipmentSyncTask.IsCompleted: true }, "the equipment");
        Until(() => Game is { CurrentState: GameManager.GameState.Camp, onTransition: false }, "the start");
        Wait(2);
        UserCurrencyManager purse = Driver.Find<UserCurrencyManager>();
        // Both reads are started when the array is built and run side by side; the loop only waits
        // for one after the other.
        foreach (
            Task<bool> read in new[]
            {
                purse.RefreshSatietyFromCloudAsync(showLoading: false),
                purse.SyncBalancesAsync(silent: true),
            }
        )
            Until(() => read.IsCompleted, "the purse");
        // Left alone when the save already brought the wanted hero back.
        if (Game.ActivePlayer?.playerType != _hero)
            Game.TryChangePlayer(_hero, -1);
    }

    /// <summary>
    /// Spare pieces of high worth are kept for the best one of their slot. True when there may be more to merge.
    /// </summary>
    bool Merge()
    {
        // Tries the pieces from the least worthy upwards and stops after the first merge that
        // succeeds, because the list is out of date from then on.
        EquipmentGrowth growth = Driver.Content.Get<EquipmentGrowth>(EquipmentGrowth.ResourceName);
        List<EquipmentEntryFb> all = Pieces();
        foreach (EquipmentEntryFb main in all.OrderBy(Worth))
        {
            EquipmentKind kind = EquipmentKind.Of(main.itemId);
            // From Unique upwards a piece isn't made the base while a worthier one of its slot
            // exists. It stays in the list and can still serve as material for that one.
            if (
                main.currentRarity >= (int)ItemRarity.Unique
                && all.Exists(other => EquipmentKind.Of(other.itemId).Slot == kind.Slot && Worth(other) > Worth(main))
            )
                continue;
            EquipmentPart part = PartOf(main);
            int needed = EquipmentMerge.Of(part.Rarity, part.Tier).Materials;
            // Needing no material means that this piece can't be merged, and no next kind means
            // that it is at its end. The balance comes last, since it costs a call to the server.
            if (needed == 0 || growth.Next(kind) is not { } next || Balance("PhantasmStone") < growth.PriceOf(kind))
                continue;
            // Takes just as many fitting pieces as are needed and leaves out the base itself. If
            // there are fewer, the next piece has its turn.
            List<string> others =
            [
                .. all.Where(other => other != main && EquipmentMerge.Fits(part, PartOf(other)))
                    .Take(needed)
                    .Select(other => other.instanceId),
            ];
            // The base is among the pieces to remove, because the merge replaces it with one of
            // the next kind. A refusal isn't the end: the loop goes on with the next base.
            if (
                others.Count == needed
                && Ask<EquipmentMutationResponse>(
                    "equipmentMerge",
                    new EquipmentMergeRequest
                    {
                        baseInstanceId = main.instanceId,
                        instanceIdsToRemove = [main.instanceId, .. others],
                        newItemId = next.ItemId,
                        currentRarity = (int)next.Rarity,
                        idempotencyKey = Key(),
                    }
                )
                    is { ok: true }
            )
                return true;
        }
        return false;
    }

    static EquipmentPart PartOf(EquipmentEntryFb piece) =>
        new(
            piece.itemId,
            EquipmentKind.Of(piece.itemId).Slot,
            (ItemRarity)piece.currentRarity,
            EquipmentKind.Of(piece.itemId).Tier
        );

    /// <summary>
    /// Rarity comes before tier as long as tiers stay below 10: rarity 3 with tier 2 gives 32 and
    /// beats rarity 2 with tier 5, which gives 25.
    /// </summary>
    static int Worth(EquipmentEntryFb piece) => piece.currentRarity * 10 + EquipmentKind.Of(piece.itemId).Tier;

    /// <summary>
    /// Asks the server each time, so the list is fresh after a merge; a refusal gives an empty
    /// list.
    /// </summary>
    List<EquipmentEntryFb> Pieces() => Ask<EquipmentStateResponse>("equipmentGetState", null)?.items ?? [];

    (string Name, int Level)[] SlotLevels()
    {
        // The order of the names decides which of several equal slots is raised first. A refusal
        // gives the levels of a new object.
        EquipmentSlotLevelsFb levels = Ask<EquipmentStateResponse>("equipmentGetState", null)?.slotLevels ?? new();
        return
        [
            ("Earring", levels.Earring),
            ("Necklace", levels.Necklace),
            ("Ring", levels.Ring),
            ("Bracelet", levels.Bracelet),
        ];
    }

    /// <summary>
    /// A refused call and a currency that isn't listed both give 0, which the callers treat as
    /// having nothing to spend.
    /// </summary>
    long Balance(string currency) =>
        Ask<WalletBalancesResponse>("walletGetBalances", null)?.entries?.Find(one => one.currency == currency)?.amount
        ?? 0;

    /// <summary>
    /// Every request that changes something gets a new number, so the server can't take it for a
    /// repetition of an earlier one.
    /// </summary>
    string Key() => $"regular-{_keys++}";

    /// <summary>Null when the server refuses, as it does what isn't there today.</summary>
    T? Ask<T>(string function, object? request)
        where T : class, new()
    {
        // Only the two exceptions of the backend become null. Anything else goes on to the caller,
        // so that a broken game isn't mistaken for a refusal.
        try
        {
            return Driver.Ask(ct => new AnyCall().Ask<T>(function, request, ct));
        }
        catch (Exception refused) when (refused is BackendApiException or BackendCallException)
        {
            return null;
        }
    }

    void TakeErrors()
    {
        // Goes to the error stream, so that the lines of Tell stay alone on the output.
        foreach (string error in Driver.Log.Errors)
            Console.Error.WriteLine(error);
        // Counted before the list is cleared; clearing keeps a later call in the same game from
        // counting an error twice.
        Wrong += Driver.Log.Errors.Count;
        Driver.Log.Errors.Clear();
        Driver.Log.Warnings.Clear();
    }

    /// <summary>
    /// Makes the Post of BackendClient reachable for any function by its name, so that Regular can
    /// ask without a client for each kind of call.
    /// </summary>
    sealed class AnyCall() : BackendClient(null)
    {
        public Task<T> Ask<T>(string function, object? request, CancellationToken ct)
            where T : class, new() => Post<T>(function, request, ct);
    }
}
