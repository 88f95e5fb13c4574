/*
 * Each kill is one life of a device whose files survive. Before it, ReadRun loads the run from the
 * disk in a game of its own; then Play signs in, compares the question asked with what that run
 * allows, and continues it, gives it up, begins a new one or practises. Fight plays on for a
 * random time, after which the power is cut. Known foes, continued runs and the text kept from
 * before a practice are shared by all lives, so a later life can be held against an earlier one.
 */
using System.Text.Json;
using Engine;
using OutGame.Auth;

/// <summary>
/// The power goes at random moments of runs, also while one is being continued. After each restart the game must ask
/// whether the run goes on, if it may, and then be what the last save on the disk says: room, foes, offers, board,
/// purse and wounds. No run goes on twice. Some heroes practise instead, and the disk must not know of it.
/// </summary>
static class ContinueKills
{
    /// <summary>
    /// Both are seconds of the game's clock, not of the wall.
    /// </summary>
    const double LongestPlaySeconds = 40,
        LongestWaitSeconds = 120;

    [Trial("--continues", "cuts the power in runs, and looks whether each goes on once, as the disk has it")]
    public static int Run(int kills = 3, int seed = 1)
    {
        // Errors that the device hears are kept apart from wrong results, but either makes the
        // trial fail.
        var (chance, wall, wrong, errors) = (new Random(seed), new RestedClock(), new Findings(), new Findings());
        using var server = new OwnServer(wall);
        var device = new Device(chance, wall, server) { Hears = errors.Hear };
        // From run and floor to the foes that stood there at first sight.
        var rooms = new Dictionary<string, string>();
        var goneOn = new HashSet<string>();
        string? camp = null;
        var entrySteps = new Spread();
        (int runs, int practices, int asked, int resumed, int givenUp, int cutWhileResuming) = (0, 0, 0, 0, 0, 0);
        for (int kill = 0; kill < kills; kill++)
        {
            wall.Rest(TimeSpan.FromHours(5));
            // Read before the game under test starts, because that game may change the save as
            // soon as it runs.
            ActiveRunData onDisk = ReadRun(device.Files, out string text);
            // Only a life that practised leaves a text in camp. The run on the disk must then
            // still read exactly the same, whatever was played in the practice.
            if (camp is not null && camp != text)
                wrong.Add($"kill {kill}: before the practice the disk had\n{camp}\nand now\n{text}");
            // Cleared, so that the text is compared once and a later run may change the disk
            // again.
            camp = null;
            try
            {
                device.Live("1.Game", seed + kill, driver =>
                {
                    Play(driver, kill, onDisk);
                    // What a closing game would still write is lost.
                    device.CutAt(Math.Min(device.Files.CallsLeft, 1));
                });
            }
            catch (TimeoutException problem)
            {
                // A wait that took too long ends only this life. The next one starts from what is
                // on the disk.
                wrong.Add(problem.Message);
            }
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    kills,
                    seed,
                    runs,
                    practices,
                    practiceEntryMilliseconds = entrySteps.Most,
                    asked,
                    resumed,
                    givenUp,
                    cutWhileResuming,
                    rooms = rooms.Count,
                    exceptions = errors.Count,
                    wrong = wrong.Count,
                }
            )
        );
        // One finding of either kind is enough for exit code 1.
        return wrong.Count + errors.Count == 0 ? 0 : 1;

        void Play(GameDriver driver, int kill, ActiveRunData onDisk)
        {
            GameManager game = driver.Find<GameManager>();
            SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
            // Not awaited: the game moves only when it is stepped, which the wait below does.
            GuestEntry.SignInAsync().Watch("signing in");
            Until(() =>
                !game.onTransition
                && game.CurrentState == GameManager.GameState.Camp
                && !driver.Find<TransitionCanvasManager>().IsCovered
            );
            driver.Run(0.5f);
            // The question is expected only for a normal run with an id that is in progress and
            // has not been continued before. With continueUsed already true, for example, an open
            // popup is a finding, and so is a missing one when all four hold.
            bool isAsked = Popups.Get<ContinuePopup>().IsOpen,
                mayGoOn =
                    onDisk is
                    {
                        runInProgress: true,
                        continueUsed: false,
                        runId.Length: > 0,
                        progress.gameMode: GameModeType.Normal
                    };
            if (isAsked != mayGoOn)
                wrong.Add(
                    $"kill {kill}: the run {(mayGoOn ? "may" : "may not")} go on, and the game "
                        + $"{(isAsked ? "asks" : "doesn't ask")}"
                );
            if (isAsked)
            {
                asked++;
                // One run in eight is given up. It must then be gone from the save, and saving
                // must be possible again.
                if (chance.Next(8) == 0)
                {
                    givenUp++;
                    driver.GiveUpOldRun();
                    Until(() => !game.InGamePlayPauseCheck());
                    if (save.ActiveRun.runInProgress || !save.CanSave)
                        wrong.Add($"kill {kill}: the run was given up, and is still there");
                }
                else
                {
                    // Some powers go while the run is put together.
                    if (chance.Next(6) == 0)
                        device.CutAt(chance.Next(1, 12));
                    driver.Click(Popups.Get<ContinuePopup>().confirmButton);
                    // Losing the power ends the wait as well, since the run may then never be put
                    // together. An offered revival counts as arrived, even if the room has no
                    // phase yet.
                    Until(() =>
                        !device.HasPower
                        || game.CurrentState == GameManager.GameState.InRun
                            && !game.onTransition
                            && (
                                game.CurrentRoomPhase != GameManager.RoomPhase.None
                                || PopupCanvasManager.Instance.IsRevivalOffered == true
                            )
                    );
                    // A run that was cut here is neither compared nor noted as continued. Whether
                    // it may go on is read from the disk again in the next life.
                    if (!device.HasPower)
                        cutWhileResuming++;
                    else
                    {
                        resumed++;
                        // Add returns false for a run that was already in the set, so one that is
                        // continued twice shows, even if the disk allowed it.
                        if (!goneOn.Add(onDisk.runId))
                            wrong.Add($"kill {kill}: {onDisk.runId} goes on for the second time");
                        if (Difference(onDisk, save, game) is { } difference)
                            wrong.Add($"kill {kill}: {difference}");
                    }
                }
            }
            // Still in the camp: nothing was asked, or the run was given up.
            if (device.HasPower && game.CurrentState == GameManager.GameState.Camp)
            {
                // The refresh must be over and the game no longer paused before a run or a
                // practice is requested.
                Task<bool> fed = driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
                Until(() => fed.IsCompleted && !game.InGamePlayPauseCheck());
                // One visit in five becomes a practice and begins no run.
                if (chance.Next(5) == 0)
                {
                    Practise();
                    return;
                }
                // Called from the camp, this leads into a run, so the wait is for InRun and a room
                // that has a phase.
                game.OnStageClear();
                Until(() =>
                    game is { onTransition: false, CurrentState: GameManager.GameState.InRun }
                    && game.CurrentRoomPhase != GameManager.RoomPhase.None
                );
                runs++;
            }
            if (device.HasPower)
                Fight(chance.NextDouble() * LongestPlaySeconds);

            void Practise()
            {
                // The preparation is committed, written and finished before the disk is read into
                // camp. Otherwise a late write from the camp would look like one from the
                // practice.
                save.CommitRuntimeIntoSave();
                save.PersistHubPreparationNow();
                driver.FinishSaving();
                ReadRun(device.Files, out camp);
                practices++;
                PlayerType[] heroes = [.. driver.Content.All<PlayerData>().Select(hero => hero.playerType)];
                game.RequestEnterCharacterPractice(
                    heroes[chance.Next(heroes.Length)],
                    CharacterPracticeReturnTarget.CharacterInfo,
                    null,
                    -1
                );
                double before = WorkTime.Milliseconds;
                // Until asks this before each step, so the difference between two calls is the
                // work of the step between them. The largest becomes practiceEntryMilliseconds.
                Until(() =>
                {
                    entrySteps.Add(WorkTime.Milliseconds - before);
                    before = WorkTime.Milliseconds;
                    return game is { IsCharacterPracticeActive: true, onTransition: false };
                });
                Fight(chance.NextDouble() * LongestPlaySeconds);
                // Half of the practices are still going when Play returns and the power is cut;
                // the others are left properly first.
                if (chance.Next(2) == 0)
                    return;
                game.RequestExitCharacterPractice();
                Until(() => game is { IsCharacterPracticeActive: false, onTransition: false });
            }

            // Plays until the time is up or the game leaves InRun. Each pass looks at a room that
            // was newly entered, renews the hero's strength, closes popups that are in the way,
            // lets the bot act if it can, and then steps the device.
            void Fight(double seconds)
            {
                var bot = new Bot(driver, chance);
                // Two heroes in three can't die and strike hard, so that runs get far; the others
                // may be wounded or fall, which the save must keep too.
                bool isStrong = chance.Next(3) > 0;
                RoomController? known = null;
                for (
                    double end = driver.Game.Clock.RealTime + seconds;
                    driver.Game.Clock.RealTime < end && game.CurrentState == GameManager.GameState.InRun;

                )
                {
                    // A room is looked at once, when it is ready. Rooms of a practice are left
                    // out, as they don't belong to the saved run.
                    if (
                        !game.IsCharacterPracticeActive
                        && game.CurrentRoom is { } room
                        && room != known
                        && game is { onTransition: false, CurrentRoomPhase: not GameManager.RoomPhase.None }
                    )
                    {
                        known = room;
                        if (chance.Next(2) == 0)
                            WonBlessing.Lay(driver, chance);
                        // The first visit to a floor records its foes. When the same run enters
                        // that floor again after a restart, the text must be equal.
                        string name = $"{save.ActiveRun.runId} {room.roomData?.floor}",
                            foes = Foes(room);
                        // Those of a cleared floor stay away.
                        if (!room.IsCleared && !rooms.TryAdd(name, foes) && rooms[name] != foes)
                            wrong.Add($"kill {kill}: {name} had {rooms[name]} and has {foes}");
                    }
                    if (isStrong && game.ActivePlayer is { HealthSystem: { } health, AttributeSystem: { } stats })
                    {
                        health.SetCheatImmortal(true);
                        // This runs on every pass, as the hero may have been replaced. Removing
                        // the old modifier first keeps the bonus at 1000 percent instead of adding
                        // another with each step.
                        stats.RemoveAllModifiersFromSource(driver);
                        stats.AddModifier(
                            StatType.Attack,
                            new(1000, ModifierType.Percent, driver, StatModifierLayer.Run)
                        );
                    }
                    // The choice of cards and the revival stay open; other popups are closed.
                    if (UIManager.Instance.CurrentOpenPopup is { } popup and not (KarmaSelectUI or ResurrectPopupUI))
                        popup.Close();
                    if (bot.IsAsked || !game.InGamePlayPauseCheck())
                    {
                        // Set anew on each pass, because the exit changes with the room.
                        if (game.CurrentRoom is { } here)
                            bot.Goal = Stages.Exit(here);
                        bot.Step();
                    }
                    // Outside the condition, so that the clock moves on even while the bot has
                    // nothing to do.
                    device.Step();
                }
            }

            // Asks first and steps afterwards, so nothing is stepped if it has already happened.
            // After 120 seconds of game time it throws, which Run turns into a finding that names
            // the state, the popup and the transition.
            void Until(Func<bool> happened)
            {
                for (double latest = driver.Game.Clock.RealTime + LongestWaitSeconds; !happened(); device.Step())
                    if (driver.Game.Clock.RealTime > latest)
                        throw new TimeoutException(
                            $"kill {kill}: nothing more happens in {game.CurrentState}, "
                                + $"popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}, "
                                + $"transition={game.onTransition}, stopped={game.onGameStop}"
                        );
            }
        }
    }

    /// <summary>
    /// Returns the run that a fresh game loads from these files, and its text for an exact
    /// comparison.
    /// </summary>
    static ActiveRunData ReadRun(ForgetfulFiles files, out string text)
    {
        using GameDriver reader = GameDriver.Start("ground", files: files);
        SaveLoadDataManager save = reader.Find<SaveLoadDataManager>();
        save.LoadGame();
        text = Game.Own<SaveText>().Write(save.CurrentGameData);
        // Cuts out the part from activeRun up to local, so that changes elsewhere in the save
        // don't count. It needs both names in the text, and in this order; otherwise the range
        // throws.
        text = text[
            text.IndexOf("\"activeRun\"", StringComparison.Ordinal)..text.IndexOf("\"local\"", StringComparison.Ordinal)
        ];
        return save.ActiveRun;
    }

    /// <summary>What stands there when the fight begins.</summary>
    static string Foes(RoomController room) =>
        $"{room.roomData?.PrefabName} "
        + string.Join(
            " ",
            room.SpawnedEnemies.Where(enemy => !enemy.isSummonedEnemy)
                .Select(enemy => $"{enemy.enemyType}{enemy.SpawnGrid}{enemy.LootObjectKey}")
                .Order()
        );

    /// <summary>Null when all is as the disk had it.</summary>
    static string? Difference(ActiveRunData disk, SaveLoadDataManager save, GameManager game)
    {
        (PlayerSave was, SaveLoadDataManager.RunRuntime now) = (disk.player, save.Runtime);
        (string, string)[] both =
        [
            (
                $"{disk.runId} {disk.runSeed} floor {disk.progress.currentFloorInStage} secret "
                    + $"{disk.progress.inSecretRoom}",
                $"{save.ActiveRun.runId} {save.ActiveRun.runSeed} floor {save.CurrentFloorInStage} secret "
                    + $"{save.Progress.inSecretRoom}"
            ),
            (
                $"{disk.progress.currentFloorInStage}",
                disk.progress.inSecretRoom
                    ? $"{disk.progress.currentFloorInStage}"
                    : $"{game.CurrentRoom?.roomData?.floor}"
            ),
            ($"{was.playerType}", $"{game.ActivePlayer?.playerType}"),
            (
                was.isDefeated ? "dead"
                : was.currentHp > 0 ? $"{was.currentHp} {was.currentShield}"
                : "whole",
                was.isDefeated
                    ? game.ActivePlayer?.CurrentHp == 0
                        ? "dead"
                        : "alive"
                    : was.currentHp > 0
                        ? $"{game.ActivePlayer?.CurrentHp} {game.ActivePlayer?.CurrentShield}"
                        : "whole"
            ),
            (
                $"{disk.inventory.gold + disk.inventory.karmaShopGrantGold} "
                    + $"{disk.inventory.keys + disk.inventory.karmaShopGrantKeys} "
                    + $"{disk.inventory.pickaxes + disk.inventory.karmaShopGrantPickaxes}",
                $"{now.inventory.gold} {now.inventory.keys} {now.inventory.pickaxes}"
            ),
            (
                Text(was.bingoBoard3x3, was.cursedSlots3x3, was.bingoBoard, was.cursedSlots),
                Text(now.bingo3x3, now.cursedSlots3x3, now.bingo, now.cursedSlots)
            ),
            (
                string.Join(" ", was.ownedBlessings.Select(one => one.itemId).Order()),
                string.Join(" ", now.blessings.Select(one => one.itemId).Order())
            ),
            // The altar of a room that was only just entered has made its offer meanwhile.
            (Offers(disk.progress, disk.progress), Offers(save.Progress, disk.progress)),
            (
                string.Join(" ", disk.karmaOfferSnapshots.Select(one => one.offerKey)),
                string.Join(
                    " ",
                    save.ActiveRun.karmaOfferSnapshots.Take(disk.karmaOfferSnapshots.Count).Select(one => one.offerKey)
                )
            ),
        ];
        // Only the first pair that differs is told. Where the disk decides nothing, both sides
        // hold the same text: a hero who isn't defeated but has 0 currentHp is "whole" on both,
        // and in a secret room the floor of the room isn't compared. Grants from the shop belong
        // to the purse, so 100 gold and a grant of 20 must have become 120.
        foreach ((string before, string after) in both)
            if (before != after)
                return $"the disk had\n{before}\nand there is\n{after}";
        return null;

        // Slots are joined in order and an empty one leaves nothing between its commas, as in
        // "a,,b". So a blessing that moved to another slot is a difference, not only one that is
        // lost.
        static string Text(string?[] small, bool[] smallCurses, string?[] large, bool[] largeCurses) =>
            $"{string.Join(",", small)} {string.Join(",", smallCurses)} {string.Join(",", large)} "
            + $"{string.Join(",", largeCurses)}";
        // Each room shows only as many altar offers as the known progress has for its floor, and
        // none if that floor is unknown there. With 0 offers on the disk and 3 now, both sides
        // show none and agree. The rooms aren't trimmed, so an additional room is a difference.
        static string Offers(ProgressSave progress, ProgressSave known) =>
            string.Join(
                "\n",
                progress
                    .rooms.OrderBy(room => room.floorIndex)
                    .Select(room =>
                        $"{room.floorIndex} {room.prefabName} {room.altarSpawned} "
                        + $"{string.Join(",", room.consumedObjectKeys)} "
                        + $"{string.Join(",", room.pendingRewardObjectKeys)} "
                        + $"{string.Join(",", room.altarBlessOffers.Take(known.rooms.Find(same => same.floorIndex == room.floorIndex)?.altarBlessOffers.Count ?? 0).Select(offer => $"{offer.objectKey}:{offer.blessing?.itemId}:{offer.resolved}"))}"
                    )
            );
    }
}
