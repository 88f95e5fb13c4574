/*
 * Plays one account through many short games on one server and one device, pressing random buttons
 * of the stone screens while the line and the power fail. Each game first settles the rolls that
 * the last one left, compares the server's stones and shards with what was expected, then provides
 * new ones and presses on. Look runs after the steps and notes which lines each roll showed and
 * which rolls are paid; Compare later balances the shards against those notes. The notes live
 * outside the games, so they outlast a power cut. The result is 0 when no rule was broken and no
 * error was logged.
 */
using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Somebody presses whatever the table of stones offers, over a line that is cut, late, lossy and double, closes it in
/// the middle, and loses his power. Each roll must be paid once, no new line may change after it was seen, and no
/// button may stay dead.
/// </summary>
static class RefiningTaps
{
    /// <summary>
    /// A game ends after TapsAGame presses at the latest. Provide fills the bag up to Fewest stones
    /// and the purse up to at least Shards, so that there is something to press and to pay with.
    /// </summary>
    const int TapsAGame = 60,
        Fewest = 12,
        Shards = 60_000;
    /// <summary>
    /// Seconds of game time that a waiting roll gets to settle, and that a screen gets to recover
    /// on a good line before its buttons are judged.
    /// </summary>
    const float Patience = 150;

    [Trial(
        "--refining-taps",
        "presses the buttons of the table of stones that often over a bad line, closes it and cuts the power, and "
            + "looks whether each roll is paid once"
    )]
    public static int Run(int taps = 100, int seed = 1)
    {
        // What breaks a rule of this trial goes to wrong, what the device reports as an error goes
        // to errors. Either one makes the trial fail.
        var (chance, wall, wrong, errors) = (new Random(seed), new RestedClock(), new Findings(), new Findings());
        using var server = new OwnServer(wall);
        var device = new Device(chance, wall, server) { Hears = errors.Hear };
        // What each roll brings, and what those have cost that could be chosen.
        Dictionary<string, string> seen = [];
        // Both are keyed by the charge key of the roll, which stays in the journal when the power
        // goes, so a roll is recognised in the next game.
        Dictionary<string, int> paid = [];
        // The stones by id, as the server had them at the last comparison or after the last
        // provision.
        Dictionary<string, StoneEntryFb> known = [];
        (int made, int games, int cuts, int closed, int taken, int risen, int broken, int shards, int settled) = (
            0,
            0,
            0,
            0,
            0,
            0,
            0,
            0,
            0
        );
        // One more game follows when all taps are made; it settles and compares but presses
        // nothing, so that the last presses are checked too. With 100 taps and no cut, the games
        // press 60, 40 and 0 times.
        for (bool isLast = false; !isLast; games++)
        {
            isLast = made >= taps;
            wall.Rest(TimeSpan.FromHours(1));
            device.Live("ground", seed + games, driver =>
            {
                wall.Follow(driver.Game.Clock);
                driver.Find<SaveLoadDataManager>().InitializeFromLocal();
                driver.SignIn();
                StoneManager stones = driver.Find<StoneManager>();
                stones.Initialize();
                driver.Put<Player>("warrior", 4, 4);
                // Once is enough, since the server and its accounts outlive the single game.
                if (games == 0)
                    driver.Ask(async _ =>
                    {
                        await server.MarkDeveloper(AuthRuntimeContext.Instance.FirebaseUid);
                        return true;
                    });
                // The order matters: shards balance only when no roll is half paid, and Provide
                // brings in shards and stones that the comparison would take for an error.
                Settle(driver, stones);
                Compare(driver);
                if (isLast)
                    return;
                Provide(driver, stones);
                // Drawn from twice the number of taps, so about half of the full games get a cut
                // and the others end in peace.
                int cut = chance.Next(2 * TapsAGame);
                for (int tap = 0; tap < TapsAGame && made < taps; tap++, made++)
                {
                    if (tap == cut)
                    {
                        device.CutAt(chance.Next(1, 30));
                        cuts++;
                    }
                    if (chance.Next(6) == 0)
                        BadLine.Vary(driver.Server, chance);
                    // One tap in 15 meets a server that refuses, and the four calls that change a
                    // stone are named as troubled along with it.
                    driver.Server.IsRefusing = chance.Next(15) == 0;
                    driver.Server.Troubled = driver.Server.IsRefusing
                        ? ["stoneRerollApply", "stonePromote", "stoneDisassemble", "stoneDisassembleBatch"]
                        : null;
                    Press(driver, stones);
                    // Three waits in four are shorter than 40 steps, the others may last up to
                    // 399. So the next press comes sometimes while an answer is still on its way
                    // and sometimes long after it.
                    for (int steps = chance.Next(4) == 0 ? chance.Next(400) : chance.Next(40); steps > 0; steps--)
                    {
                        driver.Step();
                        Look(driver);
                    }
                }
                // A cut is ordered within fewer than 30 calls, so with more than that left none is
                // pending that could end the long wait for the buttons.
                if (device.Files.CallsLeft > 30)
                    LookForDeadButtons(driver);
            });
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    taps = made,
                    seed,
                    games,
                    cuts,
                    closed,
                    rolls = seen.Count,
                    paid = paid.Count,
                    taken,
                    settled,
                    risen,
                    broken,
                    wrong = wrong.Count,
                    errors = errors.Count,
                }
            )
        );
        return wrong.Count + errors.Count == 0 ? 0 : 1;

        // A quiet line again: whatever waits in the journal is taken up, as whoever opens those stones would do.
        void Settle(GameDriver driver, StoneManager stones)
        {
            // Stones that were granted but still wait in the queue must reach the server first, or
            // the list fetched below would lack them.
            driver.StepUntil(
                static () =>
                    !DurableOutboundQueue
                        .SnapshotForUid(AuthRuntimeContext.Instance.FirebaseUid)
                        .Any(static item => item.type == QueueItemType.StoneAdd),
                maxSeconds: 600
            );
            // Compare reads the shards from the local save, so they are fetched here along with
            // the stones.
            driver.Ask(async _ =>
            {
                await stones.SyncFromServerAsync(false);
                await StoneLine.CountShards();
                return true;
            });
            StoneRerollPopupUI screen = Popups.Get<StoneRerollPopupUI>();
            // Worn stones can have a waiting roll as well as those in the bag. The list is a copy,
            // because the steps inside the loop may change the inventory.
            foreach (
                StoneInstance stone in stones.Inventory.Concat(stones.EquippedSlots.OfType<StoneInstance>()).ToList()
            )
            {
                if (Waiting(stone.InstanceID) is not { } left)
                    continue;
                // The power may have gone before anybody saw that it was paid.
                if (left.phase != PendingReroll.Paying)
                    Count(left);
                // Paid and waiting for a choice is a proper state to stay in; the presses of this
                // game may decide it.
                if (left.phase == PendingReroll.Paid)
                    continue;
                // Opening the screen of the stone is what takes the roll up again. The loop then
                // steps until the roll is paid or gone from the journal, or until Patience runs
                // out.
                screen.OpenPopup(stone);
                for (
                    double end = driver.Game.Clock.RealTime + Patience;
                    driver.Game.Clock.RealTime < end && Waiting(stone.InstanceID) is { phase: not PendingReroll.Paid };

                )
                {
                    driver.Step();
                    Look(driver);
                }
                Expect(Waiting(stone.InstanceID) is null or { phase: PendingReroll.Paid }, "a roll is never settled");
                settled++;
                // Gives the screen a moment to show the roll, so that Look can hold its lines
                // against those seen before the power went.
                driver.Run(0.1f);
                Look(driver);
                screen.Close();
                driver.Run(0.4f);
            }
        }

        // Holds the shards counted now against those at the last count, plus what broken stones
        // gave, minus what paid rolls cost. If there were 60,000, a stone worth 50 was broken and
        // a roll cost 30, then 60,020 must be left. A promoted stone is counted but adds nothing
        // to the sum.
        void Compare(GameDriver driver)
        {
            List<StoneEntryFb> told = driver.Ask(static ct => BackendClients.Stone.GetStateAsync(ct)).items;
            StoneBag worth = driver.Content.Get<StoneBag>(StoneBag.ResourceName);
            int gained = 0;
            // A stone that the server no longer lists counts as broken up, and is worth what its
            // last known rarity gives.
            foreach ((string id, StoneEntryFb before) in known)
                if (told.Find(stone => stone.instanceId == id) is not { } stone)
                {
                    gained += worth.ShardsOf((ItemRarity)before.rarity);
                    broken++;
                }
                else if (stone.rarity > before.rarity)
                    risen++;
            int spent = paid.Values.Sum(),
                counted = driver.Find<SaveLoadDataManager>().Server.stoneShard;
            Expect(
                counted == shards + gained - spent,
                $"there were {shards} shards, {gained} came and {spent} were paid, and there are {counted}"
            );
            (shards, known) = (counted, told.ToDictionary(static stone => stone.instanceId));
            // The costs are settled now, but the keys stay with a cost of 0. TryAdd in Count then
            // turns the same roll away when a later game meets it, so it isn't charged to the sum
            // twice.
            paid = paid.ToDictionary(static roll => roll.Key, static _ => 0);
        }

        void Provide(GameDriver driver, StoneManager stones)
        {
            // Negative when there are enough stones already; then the loop grants none.
            int wanted = Fewest - stones.Inventory.Count;
            for (int i = 0; i < wanted; i++)
                stones.GrantByItemId(5001 + i % 5, rollSubOptions: true);
            driver.StepUntil(() => stones.Inventory.Count >= Fewest, maxSeconds: 60);
            // Shards are earned by breaking granted mythic stones, 20 at a time. Each lot must
            // have arrived in the inventory before it can be broken.
            while (driver.Find<SaveLoadDataManager>().Server.stoneShard < Shards)
            {
                int before = stones.Inventory.Count;
                for (int i = 0; i < 20; i++)
                    stones.GrantByItemId(StoneManager.StoneItemIdMythic, rollSubOptions: false);
                driver.StepUntil(() => stones.Inventory.Count >= before + 20, maxSeconds: 60);
                driver.Ask(_ => stones.DisassembleBatchAsync([(int)ItemRarity.Mythic]));
            }
            // Read anew at the end, so that everything given here belongs to the starting point of
            // the next comparison and not to its gains.
            known = driver
                .Ask(static ct => BackendClients.Stone.GetStateAsync(ct))
                .items.ToDictionary(static stone => stone.instanceId);
            shards = driver.Find<SaveLoadDataManager>().Server.stoneShard;
        }

        // One tap: the roll screen has the first claim on it when open, then the table, and when
        // neither is open the tap opens the table.
        void Press(GameDriver driver, StoneManager stones)
        {
            StoneUI table = Popups.Get<StoneUI>();
            StoneRerollPopupUI screen = Popups.Get<StoneRerollPopupUI>();
            // An open gift is closed on the side and doesn't use up the tap.
            if (Popups.Get<RewardPopup>() is { IsOpen: true } gifts)
                gifts.Close();
            if (screen.IsOpen)
            {
                // Of 20 draws, 9 refine, 3 take the new lines, 1 keeps the old ones, 3 press a
                // lock, 2 promote and 2 close the screen.
                int what = chance.Next(20);
                if (what < 9)
                    screen.refineButton.Press();
                else if (what < 12)
                {
                    // Asked before the press, because the press itself may disable the button.
                    taken += screen.selectAfterButton.CanBePressed ? 1 : 0;
                    screen.selectAfterButton.Press();
                }
                else if (what < 13)
                    screen.selectBeforeButton.Press();
                else if (what < 16)
                    screen.beforeRows[chance.Next(screen.beforeRows.Length)].optionLockButton?.Press();
                else if (what < 18)
                    screen.rise.upgradeButton.Press();
                else
                {
                    closed++;
                    screen.Close();
                }
                return;
            }
            if (!table.IsOpen)
            {
                driver.Find<PopupCanvasManager>().OpenStoneUI();
                return;
            }
            // Plain ones are broken up, the others refined, so that no roll is lost with its stone.
            StoneInstance? any =
                stones.Inventory.Count == 0 ? null : stones.Inventory[chance.Next(stones.Inventory.Count)];
            // Seven draws have a button of their own; the other five pick a stone and refine it.
            // Draw 5 joins them when its stone is missing, protected or too rare to be broken up.
            switch (chance.Next(12))
            {
                case 0:
                    table.equipButton.Press();
                    break;
                case 1:
                    table.unequipButton.Press();
                    break;
                case 2:
                    table.protectButton.Press();
                    break;
                case 3:
                    table.equipSlots[chance.Next(3)].button.Press();
                    break;
                case 4:
                    table.Close();
                    break;
                case 5 when any is { CurrentRarity: < ItemRarity.Rare, IsProtected: false }:
                    CellOf(table, any)?.button.Press();
                    table.decomposeButton.Press();
                    break;
                case 6:
                    table.upgradeResult.doneButton.Press();
                    break;
                default:
                    if (any is { CurrentRarity: >= ItemRarity.Rare })
                        CellOf(table, any)?.button.Press();
                    if (table.inHand.nameText.IsActive && table.inHand.rows.Count(static row => row.HasOption) > 1)
                        table.refineButton.Press();
                    break;
            }
        }

        // Compares only while a finished roll can be chosen on the screen, its stone is known, the
        // device has power and the journal still holds the roll. At other times the rows may show
        // something else, and it returns without a finding.
        void Look(GameDriver driver)
        {
            StoneRerollPopupUI screen = Popups.Get<StoneRerollPopupUI>();
            if (
                !screen.IsActive
                || !screen.selectAfterButton.Object.IsOn
                || screen.MainStone is not { } stone
                || !device.HasPower
                || Waiting(stone.InstanceID) is not { } roll
            )
                return;
            string lines = string.Join(
                '|',
                screen
                    .rolled.rows.Where(static row => row.HasOption)
                    .Select(static row => $"{row.statText.Value} {row.valueText.Value}")
            );
            // The first sight of a roll stores its lines, and each later one must match them. The
            // message may read the entry because TryAdd has run by then.
            Expect(
                seen.TryAdd(roll.chargeKey, lines) || seen[roll.chargeKey] == lines,
                $"{seen[roll.chargeKey]} became {lines}"
            );
            // While the phase is Paying nobody knows yet whether the shards were taken, so the
            // roll enters the sum only in a later phase.
            if (roll.phase != PendingReroll.Paying)
                Count(roll);
        }

        // The price follows from the rarity before the roll and the number of locked lines. A roll
        // is seen in many steps, but TryAdd notes it once.
        void Count(PendingReroll roll) =>
            paid.TryAdd(
                roll.chargeKey,
                StoneRerollCostTable.GetCost(roll.rarityBefore, roll.locks.Count(static isLocked => isLocked))
            );

        // Lifts every trouble from the line and waits for Patience, so that a button still dead
        // afterwards can't be blamed on an answer under way.
        void LookForDeadButtons(GameDriver driver)
        {
            (
                driver.Server.IsCut,
                driver.Server.IsDouble,
                driver.Server.IsRefusing,
                driver.Server.LostAnswers,
                driver.Server.LostRequests,
                driver.Server.DelaySeconds,
                driver.Server.Troubled
            ) = (false, false, false, 0, 0, 0, null);
            for (int steps = (int)(Patience * Clock.StepsPerSecond); steps > 0; steps--)
            {
                driver.Step();
                Look(driver);
            }
            StoneRerollPopupUI screen = Popups.Get<StoneRerollPopupUI>();
            StoneUI table = Popups.Get<StoneUI>();
            if (screen.IsOpen)
            {
                // A refine button may be disabled as long as some text gives the reason.
                Expect(
                    screen.refineButton.CanBePressed || screen.reasonText.Value.Length > 0,
                    "nothing can be refined, and nobody says why"
                );
                Expect(
                    !screen.selectAfterButton.IsActive
                        || screen.selectAfterButton.CanBePressed
                        || screen.refineButton.CanBePressed,
                    "new lines can't be chosen"
                );
            }
            else if (table is { IsOpen: true, inHand.Object.IsOn: true } && !Popups.Get<RewardPopup>().IsOpen)
                Expect(table.refineButton.CanBePressed && table.protectButton.CanBePressed, "the table is dead");
        }

        void Expect(bool isRight, string problem) => wrong.Expect(isRight, $"game {games}, tap {made}: {problem}");
    }

    /// <summary>
    /// Captures the journal at each call, so the answer is the present state of the roll; null when
    /// no entry waits for this stone.
    /// </summary>
    static PendingReroll? Waiting(string stone) =>
        ItemMutationJournal.TryRead(ItemMutationJournal.Capture(), "stone-reroll:" + stone, out PendingReroll? roll)
            ? roll
            : null;

    /// <summary>Null when it isn't in sight.</summary>
    static StoneInventorySlotUI? CellOf(StoneUI table, StoneInstance stone)
    {
        List<StoneInventorySlotUI> cells = [];
        table.slotContainer.Object.GetAllInChildren(cells);
        return cells.Find(cell => cell.Stone?.InstanceID == stone.InstanceID);
    }
}
