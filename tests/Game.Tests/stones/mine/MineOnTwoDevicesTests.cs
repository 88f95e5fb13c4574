using Engine;
using OutGame.Backend;
using Xunit;

public sealed class MineOnTwoDevicesTests : TwoDevices
{
    /// <summary>
    /// Each device has laid out the floor by itself, since neither has heard yet that he digs on the other one, too.
    /// The server pays only once for the key of a rock.
    /// </summary>
    [Fact]
    public void What_he_finds_on_the_same_floor_of_the_mine_is_paid_on_both_devices()
    {
        int found = Dig();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        found += Dig();
        Driver.StepUntil(() => Driver.Balance("Grindstone") == found, 10);
        Devices.Stop(atHome);
    }

    [Fact]
    public void Each_floor_has_one_stone_for_both_devices_and_he_passes_none()
    {
        EnterMine();
        Break(HiddenMineSpecialContent.Stone, count: 1);
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        EnterMine();
        AwaitWords("event.taken_elsewhere", 5);
        // Any other rock would hold grindstone now.
        Driver.Game.Add<IChance>(new FixedChance(0.4));
        Break(HiddenMineSpecialContent.Stone, count: 1);
        Assert.Equal(0, HiddenMineLocalState.GrindstoneGainedThisFloor);
        GoDown();
        Play(atHome);
        Break(HiddenMineSpecialContent.None, count: 1); // The answer tells that he was on the next floor already.
        GoDown();
        Break(HiddenMineSpecialContent.Stone, count: 1);
        Assert.Equal(
            (1, 2),
            (
                Driver.Ask(BackendClients.Stone.HiddenMineGetStateAsync).floorProgress,
                Driver.Ask(BackendClients.Stone.GetStateAsync).items.Count
            )
        );
    }

    /// <summary>Breaks ten rocks, and returns how much grindstone lay in them.</summary>
    int Dig()
    {
        EnterMine();
        Break(HiddenMineSpecialContent.None, count: 10);
        int found = HiddenMineLocalState.GrindstoneGainedThisFloor;
        Assert.True(found > 0);
        return found;
    }

    void EnterMine()
    {
        Driver.WaitForPlay();
        Assert.True(Run.TryStartSpecialModeFromLobby(GameModeType.StoneDaily, 1, 1, "", 0));
        Driver.StepUntil(static () => Whereabouts.IsInRun, 15);
    }

    void Break(HiddenMineSpecialContent what, int count)
    {
        MineWallFeature[] rocks =
        [
            .. Run
                .CurrentRoom.Object.Get<HiddenMineRockGenerator>()
                .Rocks.Where(rock => rock.SpecialContent == what)
                .OrderBy(static rock => (rock.Cell.x, rock.Cell.y))
                .Take(count),
        ];
        Player hero = Run.ActivePlayer;
        foreach (MineWallFeature rock in rocks)
        {
            hero.GridClear();
            hero.SetGrid(GridRepository.Instance.GetGridInDirection(rock.ThisGrid, Direction.Down));
            hero.Direction = Direction.Up;
            rock.TakeDamage(new() { Attacker = hero.Object, IsPlayerNormalAttack = true });
        }
        Driver.Run(3);
    }

    void GoDown()
    {
        RoomController? left = Run.CurrentRoom;
        Driver.Click(Driver.Find<StoneBeltUI>().clearButton);
        Driver.StepUntil(() => Whereabouts.IsInRun && Run.CurrentRoom != left, 15);
    }
}
