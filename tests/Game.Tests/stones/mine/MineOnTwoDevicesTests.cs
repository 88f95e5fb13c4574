using Engine;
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

    /// <summary>Breaks ten rocks, and returns how much grindstone lay in them.</summary>
    int Dig()
    {
        Driver.WaitForPlay();
        Assert.True(Run.TryStartSpecialModeFromLobby(GameModeType.StoneDaily, 1, 1, "", 0));
        Driver.StepUntil(static () => Whereabouts.IsInRun, 15);
        MineWallFeature[] plain =
        [
            .. Run
                .CurrentRoom.Object.Get<HiddenMineRockGenerator>()
                .Rocks.Where(static rock => rock.SpecialContent == HiddenMineSpecialContent.None)
                .OrderBy(static rock => (rock.Cell.x, rock.Cell.y))
                .Take(10),
        ];
        Player hero = Run.ActivePlayer;
        foreach (MineWallFeature rock in plain)
        {
            hero.GridClear();
            hero.SetGrid(GridRepository.Instance.GetGridInDirection(rock.ThisGrid, Direction.Down));
            hero.Direction = Direction.Up;
            rock.TakeDamage(new() { Attacker = hero.Object, IsPlayerNormalAttack = true });
        }
        Driver.Run(3);
        int found = HiddenMineLocalState.GrindstoneGainedThisFloor;
        Assert.True(found > 0);
        return found;
    }
}
