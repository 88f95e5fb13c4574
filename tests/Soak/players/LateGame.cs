/// <summary>The save of a player who has played for months and is deep in a dungeon.</summary>
static class LateGame
{
    /// <summary>
    /// Ids are made from the loop index, so these sizes bound them: pieces take 0 to 499 and stones
    /// start at 1000, and more than 1000 pieces would share ids with stones.
    /// </summary>
    public const int Pieces = 500,
        Things = 2000;

    /// <summary>
    /// Nearly all lists are appended to and not cleared first, so a second call on the same save
    /// would double equipment, stones, rooms and items.
    /// </summary>
    public static void Fill(SaveLoadDataManager save)
    {
        FillAccount(save.Server);
        for (int i = 0; i < 60; i++)
            save.Local.bestSurviveFloorsByStage.Add(
                new()
                {
                    stageType = StageType.Prison,
                    bestFloor1Based = i,
                    hasLinearStageKey = true,
                    linearStageKey = i,
                }
            );
        FillRun(save.ActiveRun);
        FillHands(save.Runtime);
    }

    static void FillAccount(ServerAuthorityData server)
    {
        // Only heroes already in the save are raised; none are added, so an empty list stays
        // empty.
        foreach (CharacterProgressSave hero in server.characterProgress)
        {
            hero.isUnlocked = true;
            hero.breakthroughLevel = 6;
            hero.unlockedSkinIndices = [0, 1, 2, 3];
        }
        // Ids 1001 to 1180 cover every blessing made here, as Blessing gets numbers up to 109 at
        // most, which is item 1110.
        server.unlockedBlessingItemIds = [.. Enumerable.Range(1001, 180)];
        server.discoveredBlessingItemIds = [.. Enumerable.Range(1001, 180)];
        // The remainders give repeated items with differing states: piece 85 is item 3005 again,
        // with rarity 1 and level 5, where piece 5 has rarity 5.
        for (int i = 0; i < Pieces; i++)
            server.equipment.Add(
                new()
                {
                    itemId = 3000 + i % 80,
                    instanceId = Id(i),
                    rarity = i % 6,
                    enhancementLevel = i % 20,
                }
            );
        for (int i = 0; i < 150; i++)
            server.stones.Add(
                new()
                {
                    itemId = 4000 + i % 30,
                    instanceId = Id(1000 + i),
                    rarity = i % 6,
                    subOptions =
                    [
                        .. Enumerable
                            .Range(0, 5)
                            .Select(option => new StoneSubOptionSave
                            {
                                optionKey = $"option_{option}",
                                statType = option,
                                value = 0.0375f,
                            }),
                    ],
                }
            );
        for (int i = 0; i < 100; i++)
            server.achievementTierStates.Add(
                new()
                {
                    achievementId = $"achievement_{i}",
                    completedTier = i % 8,
                    lastCompletedAtTicks = 638_000_000_000_000_000 + i,
                }
            );
    }

    static void FillRun(ActiveRunData run)
    {
        run.runInProgress = true;
        run.runId = "run";
        run.runSeed = 4711;
        // The ten room types match the ten rooms added below; change both counts together.
        run.progress.currentStageData = new(1, [.. Enumerable.Repeat(RoomType.CombatNoSecret, 10)], 5);
        // The floor is part of each consumed key, so the ten rooms hold 300 different strings.
        for (int floor = 0; floor < 10; floor++)
            run.progress.rooms.Add(
                new()
                {
                    floorIndex = floor,
                    type = RoomType.CombatNoSecret,
                    prefabName = $"room_{floor}",
                    altarSpawnCommitted = true,
                    consumedObjectKeys = [.. Enumerable.Range(0, 30).Select(thing => $"floor_{floor}/chest_{thing}")],
                    altarBlessOffers =
                    [
                        new()
                        {
                            stateVersion = 1,
                            objectKey = "altar",
                            blessing = Blessing(floor),
                        },
                    ],
                    zerizShops =
                    [
                        new()
                        {
                            // The four lists of three belong together by index and must stay
                            // equally long.
                            objectKey = "shop",
                            itemIds = [1, 2, 3],
                            finalPrices = [10, 20, 30],
                            discounted = [false, true, false],
                            sold = [true, false, false],
                            blessings = [Blessing(100 + floor)],
                        },
                    ],
                }
            );
    }

    static void FillHands(SaveLoadDataManager.RunRuntime live)
    {
        // Every fourth thing carries an affix, 500 of the 2000; the others get an empty list, not
        // null.
        for (int i = 0; i < Things; i++)
            live.inventory.items.Add(
                new()
                {
                    itemId = 2000 + i % 300,
                    quantity = 1 + i % 9,
                    instanceId = Id(5000 + i),
                    affixes = i % 4 == 0 ? [new() { id = "might", value = 0.125f }] : [],
                }
            );
        for (int i = 0; i < 40; i++)
            live.blessings.Add(Blessing(i));
        // The board refers to blessings by id, so these must be among the 40 added above; the
        // other 24 lie off the board. Slots 0, 5, 10 and 15 are cursed, a diagonal of the four by
        // four board.
        for (int i = 0; i < 16; i++)
        {
            live.bingo[i] = Id(i);
            live.cursedSlots[i] = i % 5 == 0;
        }
        live.bingoSize = 4;
    }

    static BlessSaveData Blessing(int number) =>
        new()
        {
            instanceId = Id(number),
            itemId = 1001 + number,
            baseGrade = 2,
            activeTags = [BlessTag.Time],
            sourceOfferKey = $"offer_{number}",
        };

    /// <summary>
    /// Eight hex digits and a fixed tail of 24 make 32 characters, so 1000 begins with 000003e8.
    /// Equal numbers give equal ids, which keeps the save the same each time and lets the board
    /// find its blessings.
    /// </summary>
    static string Id(int number) => $"{number:x8}a7c34b0f9d2e41568c0b7f3e";
}
