/*
 * Plays the mine through ModeGame and compares the rocks in the room, the local save and the
 * server's state. A typical test enters StoneDaily, breaks rocks with Dig, and steps the driver
 * until the result has arrived. Dig puts the hero below a rock and strikes it, while Lay writes a
 * chosen floor into the save and lets Reload build it. The static shortcuts look up the current
 * run at each use, so they follow the hero into the next room, but need a room to be there first.
 * Rocks fetched before a reload still belong to the room that was left.
 */
using Engine;
using OutGame.Backend;
using Xunit;

/// <summary>Whole visits to the hidden mine, on the real server.</summary>
public sealed class HiddenMineTests : IDisposable
{
    /// <summary>
    /// A first visit starts with this many pickaxes, so the tests count downwards from it.
    /// </summary>
    const int Most = HiddenMineLocalState.MaxGoldenPickaxe;

    /// <summary>What chance draws for a rock with a grindstone: less is nothing, and more is a shard.</summary>
    const double DrawsGrindstone = 0.4,
        DrawsShards = 0.99;

    /// <summary>
    /// xUnit makes a new instance of the class for each test, so each one gets a game of its own,
    /// which Dispose ends.
    /// </summary>
    readonly ModeGame _game = new();

    static LocalData Own => ModeGame.Save.Local;
    static HiddenMineRockGenerator Field => ModeGame.Run.CurrentRoom.Object.Get<HiddenMineRockGenerator>();
    static Player Hero => ModeGame.Run.ActivePlayer;
    static string Cave => ModeGame.Run.CurrentRoom.roomData.PrefabName;
    /// <summary>
    /// A normal attack by the hero, which is the kind of blow that breaks a rock. It names no
    /// damage, since one blow is enough.
    /// </summary>
    static DamageInfo Blow => new() { Attacker = Hero.Object, IsPlayerNormalAttack = true };

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Each_rock_costs_a_pickaxe_and_lies_where_it_lay_when_he_comes_back()
    {
        _game.Enter(GameModeType.StoneDaily);
        // Bombs, the one stone and the plain rocks are counted apart, so a wrong mixture fails
        // even if the total is right.
        Assert.Equal(
            (Field.rockCount, Field.specialCount, 1, MineRules.DropsOnFloor),
            (
                Field.Rocks.Count,
                Count(HiddenMineSpecialContent.Bomb),
                Count(HiddenMineSpecialContent.Stone),
                Count(HiddenMineSpecialContent.None)
            )
        );
        foreach (MineWallFeature rock in Plain().Take(5).ToArray())
            Dig(rock);
        // Taken after the digging, so that the comparison also fails if a broken rock comes back.
        string left = Layout();
        Assert.Equal((Field.rockCount - 5, Most - 5), (Field.Rocks.Count, HiddenMineLocalState.GoldenPickaxe));
        Leave();
        _game.Enter(GameModeType.StoneDaily);
        Assert.Equal(left, Layout());
        // The server hears of used pickaxes with a delay, so it is asked again until its number
        // fits.
        _game.Driver.StepUntil(() => Server().goldenPickaxe == Most - 5, 20);
        // The mine stays as it was after a kill of the game, too.
        _game.Driver.Run(2);
        _game.Restart();
        _game.Enter(GameModeType.StoneDaily);
        Assert.Equal((left, Most - 5), (Layout(), HiddenMineLocalState.GoldenPickaxe));
    }

    /// <summary>As many rocks as ever, and none that nobody gets to.</summary>
    [Fact]
    public void Each_cave_has_a_place_for_all_rocks_and_the_next_floor_lies_in_another()
    {
        _game.Enter(GameModeType.StoneDaily);
        Assert.True(StageManager.Instance.TryGetSpecialMap(StageType.StoneDaily, out SpecialMapRegistry.Entry? map));
        foreach (RoomPrefabEntry cave in map.roomDatabase.allRooms)
        {
            // The rocks that he has left can't be read, but their cave is known.
            (Own.lastSpecialRooms["StoneDaily"], Own.hiddenMineRockSaveJson) = (cave.PrefabNameForSave, "{");
            Reload();
            // With 7 bombs and 1 stone among 42 rocks, 34 others remain, and that in each cave,
            // whatever its shape.
            Assert.Equal(
                (cave.PrefabNameForSave, 42, 7, 1),
                (Cave, Field.Rocks.Count, Count(HiddenMineSpecialContent.Bomb), Count(HiddenMineSpecialContent.Stone))
            );
            Assert.Equal(cave.isMirrored, ModeGame.Run.CurrentRoom.Object.Get<RoomPlan>().isMirrored);
            // Spreads from the hero's cell in four directions. Cells with rocks count as open,
            // because he can dig his way through them. Add is false for a cell that is already
            // known, which keeps the search from going in circles.
            HashSet<Grid> near = [Hero.ThisGrid];
            for (var open = new Queue<Grid>(near); open.TryDequeue(out Grid? cell); )
                foreach (
                    Direction way in (ReadOnlySpan<Direction>)
                        [Direction.Up, Direction.Down, Direction.Left, Direction.Right]
                )
                    if (
                        GridRepository.Instance.GetGridInDirection(cell, way) is { } next
                        && (next.IsWalkable || Field.Rocks.Any(rock => rock.ThisGrid == next))
                        && near.Add(next)
                    )
                        open.Enqueue(next);
            Assert.All(Field.Rocks, rock => Assert.Contains(rock.ThisGrid, near));
            Own.hiddenMineRockSaveJson = "";
            Reload();
            Assert.NotEqual(cave.PrefabNameForSave, Cave);
        }
    }

    /// <summary>A moment later it would take a press that is meant for the list.</summary>
    [Fact]
    public void What_he_has_found_lies_over_the_list_of_modes_from_the_first_moment_on()
    {
        _game.Enter(GameModeType.StoneDaily);
        // Gives the visit something to show, as there would be no reason for a reward popup
        // otherwise.
        HiddenMineLocalState.AddFloorStoneShard(10);
        ModeGame.Run.RequestExitSpecialModeToCampImmediate();
        // Stops at the first step on which the camp can be seen, so a popup that came only later
        // would fail the test.
        _game.Driver.StepUntil(
            static () => ModeGame.Run.CurrentState == GameManager.GameState.Camp && !ModeGame.Covers.IsCovered,
            20
        );
        Assert.Equal(
            (typeof(RewardPopup), true),
            (UIManager.Instance.CurrentOpenPopup?.GetType(), Popups.Get<EventModePopupUI>().IsOpen)
        );
    }

    [Fact]
    public void Only_the_hero_himself_breaks_what_lies_right_before_him_and_not_without_a_pickaxe()
    {
        _game.Enter(GameModeType.StoneDaily);
        // The cell below must exist and be free: without one the comparison is null == false,
        // which doesn't hold, and the rock is passed over.
        MineWallFeature rock = Plain().First(static rock => Below(rock)?.HasMainObject() == false);
        StandBefore(rock);
        // Three blows that must break nothing, however strong: a skill, a blow that comes from
        // nobody, and a normal one while he looks away from the rock.
        rock.TakeDamage(
            new()
            {
                Attacker = Hero.Object,
                DamageAmount = 999,
                IsPlayerSkillAttack = true,
            }
        );
        rock.TakeDamage(new() { DamageAmount = 999, IsPlayerNormalAttack = true });
        Hero.Direction = Direction.Down;
        rock.TakeDamage(Blow);
        // With no pickaxe left the rock stays, and the number stays at 0 instead of falling to -1.
        Own.hiddenMineGoldenPickaxe = 0;
        Dig(rock);
        Assert.Equal((Field.rockCount, 0), (Field.Rocks.Count, HiddenMineLocalState.GoldenPickaxe));
        // The same blow now breaks the same rock, so the lack of a pickaxe was all that stopped
        // the one before.
        Own.hiddenMineGoldenPickaxe = 1;
        Dig(rock);
        Assert.Equal((Field.rockCount - 1, 0), (Field.Rocks.Count, HiddenMineLocalState.GoldenPickaxe));
    }

    [Fact]
    public void Bombs_set_off_bombs_for_one_pickaxe()
    {
        _game.Enter(GameModeType.StoneDaily);
        // A row of bombs, each in reach of the next, and a stone at its end.
        Lay(
            Enumerable
                .Range(1, 7)
                .Select(static x => (x, 8, x < 7 ? HiddenMineSpecialContent.Bomb : HiddenMineSpecialContent.Stone))
                .Append((1, 11, HiddenMineSpecialContent.None))
        );
        // Six bombs, the stone and one rock three rows away make eight. After a moment only the
        // struck bomb is gone, which shows that the blasts follow one another. In the end the far
        // rock alone is left, and the whole row has cost one pickaxe.
        Dig(At(1, 8));
        _game.Driver.Run(0.05f);
        Assert.Equal(7, Field.Rocks.Count);
        _game.Driver.StepUntil(() => HiddenMineLocalState.StoneObtainedThisFloor, 2);
        Assert.Equal((1, Most - 1), (Field.Rocks.Count, HiddenMineLocalState.GoldenPickaxe));
    }

    [Fact]
    public void The_stone_opens_the_way_down()
    {
        _game.Enter(GameModeType.StoneDaily);
        StoneBeltUI belt = _game.Driver.Find<StoneBeltUI>();
        // As long as the stone isn't found, the floor can't be finished.
        Assert.False(HiddenMineLocalState.TryClearFloorAndAdvance());
        FindStone();
        // The button comes with a delay after the stone: it is still hidden after 0.8 and there
        // after 1.2.
        _game.Driver.Run(0.8f);
        Assert.False(belt.clearButton.IsActive);
        _game.Driver.Run(0.4f);
        Assert.True(belt.clearButton.IsActive);
        // Kept for the wait below, which would otherwise be content with the old room before the
        // change has begun.
        RoomController? before = ModeGame.Run.CurrentRoom;
        _game.Driver.Click(belt.clearButton);
        _game.Driver.StepUntil(
            () =>
                ModeGame.Run is { onTransition: false, CurrentRoom.IsAlive: true }
                && ModeGame.Run.CurrentRoom != before,
            15
        );
        Assert.Equal(
            (1, Field.rockCount, false, 0),
            (
                HiddenMineLocalState.FloorProgress,
                Field.Rocks.Count,
                belt.clearButton.IsActive,
                HiddenMineLocalState.StoneGainedThisFloor
            )
        );
        // The belt begins anew, so he is told that he keeps what he found.
        Assert.Contains(_game.Driver.FindAll<InGameMessageView>(), static view =>
            view.Value == Game.Of<Texts>().Get("mine.packed")
        );
        // What the screen shows runs ahead of the server, so wait until the floor and the found
        // stone have arrived there too.
        _game.Driver.StepUntil(
            () => Server() is { floorProgress: 1 } && StoneManager.Instance.Inventory.Count == 1,
            20
        );
    }

    /// <summary>The next floor has a rock on the same place, which must not count as the one that has burst.</summary>
    [Fact]
    public void A_rock_that_bursts_while_he_goes_down_takes_nothing_from_the_next_floor()
    {
        _game.Enter(GameModeType.StoneDaily);
        // The stone is dug out before chance is fixed, and the floor is then finished without a
        // reload. So the progress is already that of the next floor while the old rocks still
        // stand.
        Dig(Field.Rocks.First(static rock => rock.SpecialContent == HiddenMineSpecialContent.Stone));
        _game.Driver.Game.Add<IChance>(new FixedChance(DrawsGrindstone));
        Assert.True(HiddenMineLocalState.TryClearFloorAndAdvance());
        int before = ModeGame.Save.Server.grindstone;
        Vector2Int room = ModeGame.Run.CurrentRoom.roomData.gridPosition;
        // The first cave, where the next floor lies, is narrower than others.
        MineWallFeature late = Plain().First(rock => rock.Cell.x - room.x <= 7 && rock.Cell.y - room.y <= 11);
        // Rooms can lie at different places in the grid, so the place is kept relative to its
        // room.
        Vector2Int place = late.Cell - room;
        late.ForceBreakFromBlast();
        int paid = ModeGame.Save.Server.grindstone - before;
        // The new floor gets a plain rock on the very place of the late one. The stone lies beside
        // it, at x 1, or at x 2 if the rock itself is at 1. Without a stone, the plain rock might
        // be made into one.
        Lay([
            (place.x, place.y, HiddenMineSpecialContent.None),
            (place.x == 1 ? 2 : 1, place.y, HiddenMineSpecialContent.Stone),
        ]);
        At(place.x, place.y).ForceBreakFromBlast();
        // If both rocks paid nothing, the sum below would fit as well, so the first must have paid
        // something.
        Assert.True(paid > 0);
        // Both bursts pay the same under the fixed chance. Had the first been noted against the
        // new floor, the second would bring nothing and the sum would be one payment short.
        Assert.Equal(before + 2 * paid, ModeGame.Save.Server.grindstone);
    }

    /// <summary>So that developers can let a pass grow.</summary>
    [Fact]
    public void Floors_can_be_done_without_laying_their_rocks()
    {
        // No room is entered here, so the local state alone carries the floors. The rule that a
        // floor needs its stone still holds, which is why each round marks the stone first.
        for (int floor = 0; floor < 3; floor++)
        {
            HiddenMineLocalState.MarkStoneObtainedThisFloor();
            Assert.True(HiddenMineLocalState.TryClearFloorAndAdvance());
        }
        Assert.Equal(3, HiddenMineLocalState.FloorProgress);
    }

    [Fact]
    public void The_number_of_pickaxes_warns_only_while_there_is_none()
    {
        _game.Enter(GameModeType.StoneDaily);
        PickaxeCounter counter = _game.Driver.Find<PickaxeCounter>();
        Color? usual = counter.countText.color;
        // The order matters: 0 brings the warning colour, and 3 must then take it away again. The
        // answers are forced, so the counter gets just these numbers.
        foreach (int count in (ReadOnlySpan<int>)[0, 3])
        {
            HiddenMineLocalState.ApplyServerState(new() { ok = true, goldenPickaxe = count }, forcePickaxeMirror: true);
            Assert.Equal(count == 0 ? counter.noneColor : usual, counter.countText.color);
        }
    }

    [Fact]
    public void If_the_next_floor_is_missing_he_comes_home_with_what_he_found()
    {
        _game.Enter(GameModeType.StoneDaily);
        HiddenMineLocalState.AddFloorStoneShard(10);
        // An empty registry has no map for the mine, so the reload finds no floor to build. The
        // shards from before must still be shown at home.
        StageManager.Instance.specialMapRegistry = new();
        ModeGame.Run.RequestReloadHiddenMineFloor();
        _game.Driver.StepUntil(static () => Whereabouts.IsHome && Popups.Get<RewardPopup>().IsOpen, 30);
        Assert.True(Popups.Get<EventModePopupUI>().IsOpen);
    }

    [Fact]
    public void The_camp_shows_once_what_was_found()
    {
        _game.Enter(GameModeType.StoneDaily);
        FindStone();
        _game.Driver.Run(1);
        // The stone is already kept in the save during the visit, so it doesn't depend on the way
        // home.
        Assert.NotEqual("", Own.hiddenMineVisitStonesJson);
        ModeGame.Run.RequestExitSpecialModeToCampImmediate();
        _game.Driver.StepUntil(() => Whereabouts.IsHome && Popups.Get<RewardPopup>().IsOpen, 30);
        _game.Driver.Run(2);
        // Over the list of modes, to which he has come back.
        _game.Driver.Click(Popups.Get<RewardPopup>().confirmButton);
        _game.Driver.Run(1);
        Assert.Equal((false, true), (Popups.Get<RewardPopup>().IsOpen, Popups.Get<EventModePopupUI>().IsOpen));
        // Once shown, the sums of the visit are emptied, or the next return to the camp would show
        // them again.
        Assert.Equal(
            (0, 0, ""),
            (Own.hiddenMineVisitGrindstone, Own.hiddenMineVisitStoneShard, Own.hiddenMineVisitStonesJson)
        );
    }

    [Fact]
    public void What_rocks_pay_is_seen_once_however_much_more_a_pick_up_brings()
    {
        _game.Enter(GameModeType.StoneDaily);
        int grindstone = ModeGame.Save.Server.grindstone;
        // Lets the plain rocks yield grindstone, so the test doesn't depend on luck.
        _game.Driver.Game.Add<IChance>(new FixedChance(DrawsGrindstone));
        foreach (MineWallFeature rock in Plain().Take(20).ToArray())
            Dig(rock);
        int paid = ModeGame.Save.Server.grindstone - grindstone;
        // Loot is reported in batches. Without the flush, the sums below could be read before the
        // last batch is in.
        CurrencyItem.FlushPendingHiddenMineFloorLootReports();
        _game.Driver.Run(5);
        // The floor and the visit must both agree with what the save really gained. A rock counted
        // at its burst and again at the report would give twice that amount.
        Assert.Equal((paid, paid), (HiddenMineLocalState.GrindstoneGainedThisFloor, Own.hiddenMineVisitGrindstone));
        Assert.True(paid > 0);
    }

    /// <summary>
    /// The kept floor holds one rock, so one rock afterwards means that it was accepted, and a full
    /// field means that it was thrown away. The first case names no stone, yet one is counted,
    /// because its only rock is made into it. A refused save also loses its sums, so -5 shards
    /// become 0.
    /// </summary>
    [Theory]
    [InlineData("""{"floorProgress":0,"cells":[{"x":1,"y":5}]}""", true)]
    // A rock outside of the room.
    [InlineData("""{"floorProgress":0,"cells":[{"x":99,"y":1}]}""", false)]
    [InlineData("""{"floorProgress":0,"stoneShardGained":-5,"cells":[{"x":1,"y":5}]}""", false)]
    // No rock holds such a thing.
    [InlineData("""{"floorProgress":0,"cells":[{"x":1,"y":5,"content":7}]}""", false)]
    // All rocks are broken, and the stone was never found.
    [InlineData("""{"floorProgress":0,"cells":[{"x":1,"y":5,"broken":true}]}""", false)]
    [InlineData("{", false)]
    public void Only_a_floor_that_nobody_can_have_left_like_that_is_laid_anew(string kept, bool isPossible)
    {
        Own.hiddenMineRockSaveJson = kept;
        _game.Enter(GameModeType.StoneDaily);
        Assert.Equal(
            (isPossible ? 1 : Field.rockCount, 1, 0),
            (Field.Rocks.Count, Count(HiddenMineSpecialContent.Stone), HiddenMineLocalState.StoneShardGainedThisFloor)
        );
    }

    [Fact]
    public void What_was_found_on_floors_that_were_laid_anew_is_all_paid()
    {
        _game.Enter(GameModeType.StoneDaily);
        int shards = 0,
            grindstone = 0;
        // Three layouts of ten rocks each use 30 pickaxes. The sums are added up before each
        // reload, because they belong to the floor and begin anew with the next layout.
        for (int layout = 0; layout < 3; layout++)
        {
            foreach (
                MineWallFeature rock in Plain()
                    .OrderBy(static rock => rock.Cell.x)
                    .ThenBy(static rock => rock.Cell.y)
                    .Take(10)
                    .ToArray()
            )
                Dig(rock);
            CurrencyItem.FlushPendingHiddenMineFloorLootReports();
            shards += HiddenMineLocalState.StoneShardGainedThisFloor;
            grindstone += HiddenMineLocalState.GrindstoneGainedThisFloor;
            // Rocks that can't be read make the reload lay the floor anew, though nobody has
            // finished it.
            Own.hiddenMineRockSaveJson = "{";
            Reload();
        }
        _game.Driver.Run(5);
        Assert.Equal((Most - 30, Most - 30), (HiddenMineLocalState.GoldenPickaxe, Server().goldenPickaxe));
        // Compares whole balances and not differences, which works because the game starts with
        // neither shards nor grindstone. An item that the inventory doesn't list counts as 0.
        Assert.Equal(
            (shards, grindstone),
            (
                _game
                    .Driver.Ask(static ct => BackendClients.Inventory.GetInventoryAsync(forceRefresh: true, ct))
                    .entries.Find(static entry => entry.itemId == "stone_shard")
                    ?.count
                    ?? 0,
                _game.Driver.Balance("Grindstone")
            )
        );
    }

    [Fact]
    public void A_floor_that_has_lost_its_stone_gets_another()
    {
        _game.Enter(GameModeType.StoneDaily);
        // Neither rock holds the stone, so the floor could never be finished. The plain rock at
        // 1,5 gets it, and the bomb remains a bomb.
        Lay([(1, 5, HiddenMineSpecialContent.None), (2, 5, HiddenMineSpecialContent.Bomb)]);
        Assert.Equal((2, HiddenMineSpecialContent.Stone), (Field.Rocks.Count, At(1, 5).SpecialContent));
    }

    [Fact]
    public void A_late_answer_gives_no_used_pickaxe_back()
    {
        _game.Enter(GameModeType.StoneDaily);
        // With the line cut, no real answer can come between the ones that are made up below.
        _game.Driver.Server.IsCut = true;
        foreach (MineWallFeature rock in Plain().Take(3).ToArray())
            Dig(rock);
        // The server's number is from before the three blows. Unforced, it must not raise the
        // count again, while 40 is taken. Only a forced answer puts the count back to the full
        // number.
        HiddenMineLocalState.ApplyServerState(new() { ok = true, goldenPickaxe = Most }, forcePickaxeMirror: false);
        Assert.Equal(Most - 3, HiddenMineLocalState.GoldenPickaxe);
        HiddenMineLocalState.ApplyServerState(new() { ok = true, goldenPickaxe = 40 }, forcePickaxeMirror: false);
        Assert.Equal(40, HiddenMineLocalState.GoldenPickaxe);
        HiddenMineLocalState.ApplyServerState(new() { ok = true, goldenPickaxe = Most }, forcePickaxeMirror: true);
        Assert.Equal(Most, HiddenMineLocalState.GoldenPickaxe);
    }

    [Fact]
    public void A_late_answer_leads_nobody_back_to_a_higher_floor()
    {
        _game.Enter(GameModeType.StoneDaily);
        _game.Driver.Server.IsCut = true;
        // Progress 6 is shown as floor 7. The 4 that follows is older, so the display must stay at
        // 7 and not fall to 5.
        foreach (int floors in (int[])[6, 4])
        {
            HiddenMineLocalState.ApplyServerState(
                new()
                {
                    ok = true,
                    goldenPickaxe = Most,
                    floorProgress = floors,
                },
                forcePickaxeMirror: false
            );
            Assert.Equal(7, HiddenMineLocalState.DisplayFloor);
        }
    }

    [Fact]
    public void The_floor_is_written_anew_when_the_server_knows_of_a_deeper_one()
    {
        _game.Enter(GameModeType.StoneDaily);
        Text floor = _game.Driver.Find<FloorDisplayUI>().floorText;
        Assert.Equal("B1F".Length, floor.LetterCount);
        // Progress counts finished floors and the sign names the one he stands on, so 11 becomes
        // B12F. That is four letters instead of three, and the sign has to change without a new
        // room.
        HiddenMineLocalState.ApplyServerState(new() { ok = true, floorProgress = 11 }, forcePickaxeMirror: false);
        Assert.Equal("B12F".Length, floor.LetterCount);
    }

    [Fact]
    public void The_way_in_shows_floor_and_odds_and_one_press_leads_there()
    {
        _game.BeDeveloper();
        HiddenMineDungeonEnterPopupUI way = Popups.Open<HiddenMineDungeonEnterPopupUI>();
        _game.Driver.Run(1);
        // A new player has finished no floor, so the sign says B1F, the bar is empty and a rock
        // promises 5 shards.
        Assert.Equal(("B1F", 0f, "5"), (way.floorText.Value, way.levelFilling.filled, way.shardText.Value));
        _game.Driver.Click(way.infoButton);
        _game.Driver.Run(0.5f);
        Assert.Equal(
            ("80% 19% 1% 0% 0% 0%", false),
            (string.Join(' ', way.odds.chances.Select(static chance => chance.Value)), way.odds.stage.less.isPressable)
        );
        // Going back closes the innermost layer first: the odds are gone, while the popup under
        // them stays open.
        way.GoBack();
        Assert.Equal((false, true), (way.odds.IsOpen, way.IsOpen));
        _game.Driver.Click(way.confirmButton);
        // The popup goes behind the cover. If it faded, the list behind would be seen through it.
        _game.Driver.StepUntil(() => !way.IsOpen, 10);
        Assert.False(way.Object.IsActive);
        _game.WaitForRun();
        Assert.Equal((GameModeType.StoneDaily, Field.rockCount), (ModeGame.Save.CurrentGameMode, Field.Rocks.Count));
    }

    [Fact]
    public void The_way_in_promises_a_member_what_his_rocks_hold()
    {
        // Membership doubles the promise from the usual 5 to 10. The text is read before the
        // visit, and one rock that surely holds shards must then pay the same.
        ShopManager.Instance.ApplyMembershipCache(null, null, null, long.MaxValue);
        HiddenMineDungeonEnterPopupUI way = Popups.Open<HiddenMineDungeonEnterPopupUI>();
        string promised = way.shardText.Value;
        way.Close();
        _game.Enter(GameModeType.StoneDaily);
        _game.Driver.Game.Add<IChance>(new FixedChance(DrawsShards));
        Dig(Plain().First());
        CurrencyItem.FlushPendingHiddenMineFloorLootReports();
        Assert.Equal(("10", 10), (promised, HiddenMineLocalState.StoneShardGainedThisFloor));
    }

    /// <summary>The list of modes may have asked before, so that the screen's own question isn't sent.</summary>
    [Fact]
    public void The_way_in_tells_the_floor_whoever_has_asked_the_server()
    {
        _game.BeDeveloper();
        HiddenMineDungeonEnterPopupUI way = Popups.Open<HiddenMineDungeonEnterPopupUI>();
        _game.Driver.Run(1);
        // The answer arrives while the popup is already open and without its doing, so the popup
        // has to follow the state and not just its own question.
        HiddenMineLocalState.ApplyServerState(new() { ok = true, floorProgress = 11 }, forcePickaxeMirror: false);
        _game.Driver.Run(1);
        Assert.Equal("B12F", way.floorText.Value);
    }

    [Fact]
    public void A_screen_that_fails_costs_neither_pickaxe_nor_stone()
    {
        _game.Enter(GameModeType.StoneDaily);
        // Both listeners throw while the rock with the stone is breaking. The blow must still be
        // carried out in full: one rock less, one pickaxe less and the stone gained.
        HiddenMineLocalState.OnGoldenPickaxeChanged += static _ => throw new InvalidOperationException("It fails.");
        HiddenMineLocalState.OnStoneObtainedThisFloorChanged += static () => throw new InvalidOperationException();
        Dig(Field.Rocks.First(static rock => rock.SpecialContent == HiddenMineSpecialContent.Stone));
        Assert.Equal(
            (Field.rockCount - 1, Most - 1, 1),
            (Field.Rocks.Count, HiddenMineLocalState.GoldenPickaxe, HiddenMineLocalState.StoneGainedThisFloor)
        );
        // One logged error for each listener shows that a failure is caught and written down, and
        // that the first doesn't keep the second from being called.
        Assert.Equal(2, _game.Driver.Log.Errors.Count);
        _game.Driver.Log.Errors.Clear();
    }

    /// <summary>The floor that he has left is still there then, and looks like a new one.</summary>
    [Fact]
    public void When_the_next_floor_cannot_be_built_the_hero_comes_home()
    {
        _game.Enter(GameModeType.StoneDaily);
        FindStone();
        Assert.True(HiddenMineLocalState.TryClearFloorAndAdvance());
        // The failure strikes while the next room is being built, after the floor has already been
        // counted as done.
        EventManager.Instance.OnRoomPhaseChanged += Fail;
        ModeGame.Run.RequestReloadHiddenMineFloor();
        _game.Driver.StepUntil(static () => Whereabouts.IsHome, 20);
        Assert.Single(_game.Driver.Log.Errors);
        _game.Driver.Log.Errors.Clear();

        static void Fail(GameManager.RoomPhase phase)
        {
            // Takes itself off before it throws, so it fails just once and the way home can pass
            // through the same event undisturbed.
            EventManager.Instance.OnRoomPhaseChanged -= Fail;
            throw new InvalidOperationException("It fails.");
        }
    }

    [Fact]
    public void Whoever_goes_back_at_once_stays_in_the_camp()
    {
        _game.BeDeveloper();
        HiddenMineDungeonEnterPopupUI way = Popups.Open<HiddenMineDungeonEnterPopupUI>();
        _game.Driver.Run(1);
        _game.Driver.Click(way.confirmButton);
        way.GoBack();
        // Time enough for an entry that is still under way to show itself, if going back hadn't
        // called it off.
        _game.Driver.Run(3);
        Assert.NotEqual(GameModeType.StoneDaily, ModeGame.Save.CurrentGameMode);
    }

    [Fact]
    public void Without_a_line_the_next_pickaxe_is_asked_for_now_and_then()
    {
        Own.hiddenMineGoldenPickaxe = 5;
        Own.hiddenMinePickaxeRegenTimer = 0.5f;
        _game.Driver.Server.IsCut = true;
        int asked = 0;
        // Calls the refresh at each step, as a screen would, for thirty times the steps of a
        // second. The timer runs out early, and from then on each call would have a reason to ask.
        for (int step = 0; step < 30 * Clock.StepsPerSecond; step++)
        {
            int before = _game.Driver.Log.Warnings.Count;
            HiddenMineLocalState.TryRefreshPickaxeWhenRegenTimerExpires();
            _game.Driver.Step();
            // With the line cut, each question leaves a warning in the log, so counting the new
            // warnings of a step counts the questions.
            asked += _game
                .Driver.Log.Warnings.Skip(before)
                .Count(static line => line.StartsWith("[server] stoneHiddenMineGetState", StringComparison.Ordinal));
        }
        // At least two shows that it doesn't give up after the first failure, and at most four
        // that it waits between attempts instead of asking at each step.
        Assert.InRange(asked, 2, 4);
        _game.Driver.Server.IsCut = false;
    }

    [Fact]
    public void After_a_refused_floor_the_server_is_asked_until_it_answers()
    {
        _game.Enter(GameModeType.StoneDaily);
        _game.Driver.Run(2);
        // The save is put three floors ahead of the server, which knows of none.
        Own.hiddenMineFloorProgress = 3;
        _game.Driver.Server.IsCut = true;
        // A refusal makes the server's word count even if it is lower, unlike a late answer. While
        // the line is cut, the 3 stays, and once it is back a repeated question brings the 0.
        HiddenMineLocalState.NotifyFloorClearSettled(accepted: false);
        _game.Driver.Run(3);
        Assert.Equal(3, HiddenMineLocalState.FloorProgress);
        _game.Driver.Server.IsCut = false;
        _game.Driver.StepUntil(static () => HiddenMineLocalState.FloorProgress == 0, 60);
    }

    /// <summary>
    /// The query runs anew each time it is gone through. A loop that digs needs ToArray first,
    /// because each broken rock leaves the list that the query reads.
    /// </summary>
    static IEnumerable<MineWallFeature> Plain() =>
        Field.Rocks.Where(static rock => rock.SpecialContent == HiddenMineSpecialContent.None);

    static int Count(HiddenMineSpecialContent content) => Field.Rocks.Count(rock => rock.SpecialContent == content);

    /// <summary>
    /// Takes places counted from the corner of the room, as Lay does, and throws if no rock lies
    /// there.
    /// </summary>
    static MineWallFeature At(int x, int y) =>
        Field.Rocks.First(rock => rock.Cell - ModeGame.Run.CurrentRoom.roomData.gridPosition == new Vector2Int(x, y));

    /// <summary>
    /// Sorted, so that two floors with the same rocks give the same text in whatever order they are
    /// listed. A bomb at 3,5 reads "3,5:Bomb".
    /// </summary>
    static string Layout() =>
        string.Join(
            ' ',
            Field.Rocks.Select(static rock => $"{rock.Cell.x},{rock.Cell.y}:{rock.SpecialContent}").Order()
        );

    /// <summary>
    /// Asks the server itself and not the local copy. Inside StepUntil this means a new question at
    /// each check.
    /// </summary>
    HiddenMineStateResponse Server() => _game.Driver.Ask(BackendClients.Stone.HiddenMineGetStateAsync);

    /// <summary>Breaks rock after rock, but no bombs, until the stone is found.</summary>
    static void FindStone()
    {
        // Needs a pickaxe for each rock on the way. Without one, nothing would break and the same
        // rock would be tried forever.
        while (!HiddenMineLocalState.StoneObtainedThisFloor)
            Dig(Field.Rocks.First(static rock => rock.SpecialContent != HiddenMineSpecialContent.Bomb));
    }

    static void Dig(MineWallFeature rock)
    {
        StandBefore(rock);
        rock.TakeDamage(Blow);
    }

    /// <summary>Puts the hero right below the rock, whatever lies on the way.</summary>
    static void StandBefore(MineWallFeature rock)
    {
        Hero.GridClear();
        Hero.SetGrid(Below(rock));
        // He has to look at the rock, or the blow doesn't count.
        Hero.Direction = Direction.Up;
    }

    /// <summary>
    /// Null where the grid ends below the rock.
    /// </summary>
    static Grid? Below(MineWallFeature rock) =>
        GridRepository.Instance.GetGridInDirection(rock.ThisGrid, Direction.Down);

    void Leave()
    {
        ModeGame.Run.RequestExitSpecialModeToCampImmediate();
        _game.Driver.StepUntil(() => Whereabouts.IsHome, 20);
        // Gives the reward popup time to open, so that it can be closed and doesn't lie over the
        // next visit.
        _game.Driver.Run(1);
        Popups.Get<RewardPopup>().Close();
    }

    /// <summary>Lays a floor as if somebody had left it like that, in the first of all caves.</summary>
    void Lay(IEnumerable<(int X, int Y, HiddenMineSpecialContent Content)> rocks)
    {
        // Places are given relative to the room but saved as cells of the whole grid: in a room at
        // 20,0, the place 1,5 would be kept as 21,5.
        Vector2Int room = ModeGame.Run.CurrentRoom.roomData.gridPosition;
        // With no cave remembered, the reload takes the first one, so the places given by a test
        // always meet the same ground.
        Own.lastSpecialRooms.Clear();
        Own.hiddenMineRockSaveJson = Game.Own<WireJson>()
            .Write(
                new HiddenMineRockFloorSave
                {
                    cells =
                    [
                        .. rocks.Select(rock => new HiddenMineRockCellSave
                        {
                            x = room.x + rock.X,
                            y = room.y + rock.Y,
                            content = (int)rock.Content,
                            isSpecial = rock.Content == HiddenMineSpecialContent.Bomb,
                        }),
                    ],
                }
            );
        Reload();
    }

    void Reload()
    {
        // The room must be another one, alive and with the transition over. Any one of these alone
        // could already hold while the old floor is still there or the new one is unfinished.
        RoomController? before = ModeGame.Run.CurrentRoom;
        ModeGame.Run.RequestReloadHiddenMineFloor();
        _game.Driver.StepUntil(
            () =>
                ModeGame.Run is { onTransition: false, CurrentRoom.IsAlive: true }
                && ModeGame.Run.CurrentRoom != before,
            15
        );
    }
}
