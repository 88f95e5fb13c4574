/*
 * Applies curses that take gold, keys, pickaxes, board slots, blessings or tags, and checks what
 * is left. Each test works on a BoardGame without a played stage: it fills the purse or lays
 * blessings, calls Apply on the curse directly, and reads the save, the board and the hero's
 * blessings. No KarmaManager takes a card here, so a curse acts just once per Apply.
 */
using Engine;
using Xunit;
using static BlessTag;

/// <summary>Curses that take something once.</summary>
public sealed class LosingCurseTests : IDisposable
{
    readonly BoardGame _game = new();

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Each purse starts at 3. Half of the gold is 1.5 and costs 2, which leaves 1; 0.333 of it is
    /// 0.999 and costs 1, which leaves 2. So a share isn't cut down to whole gold.
    /// </summary>
    [Theory]
    [InlineData(100, 1, 0)]
    [InlineData(2, 0.5f, 1)]
    [InlineData(0, 0.333f, 2)]
    public void A_purse_is_never_emptier_than_empty(int loss, float part, int left)
    {
        SaveLoadDataManager.InventoryRuntime bag = _game.Save.Runtime.inventory;
        bag.gold = 3;
        bag.keys = 3;
        bag.pickaxes = 3;
        foreach (
            KarmaNegativeEffect curse in (KarmaNegativeEffect[])
                [
                    new KarmaNegativeLoseKeyEffect { lossAmount = loss },
                    new KarmaNegativeLosePickaxeEffect { lossAmount = loss },
                    new KarmaNegativeLoseGoldPercentEffect { lossPercent = part },
                ]
        )
            curse.Apply(_game.Hero);
        Assert.Equal((left, Math.Max(0, 3 - loss), Math.Max(0, 3 - loss)), (bag.gold, bag.keys, bag.pickaxes));
        // The gold is now 0, 1 or 2, and a loss of 100 must still stop at 0.
        new KarmaNegativeLoseGoldEffect { lossAmount = 100 }.Apply(_game.Hero);
        Assert.Equal(0, bag.gold);
    }

    [Fact]
    public void Thorns_grow_only_where_there_is_room()
    {
        // Slots 0 to 6 are taken, so just two of the three thorns find a place, in 7 and 8.
        for (int slot = 0; slot < 7; slot++)
            _game.Lay(slot, Power);
        new KarmaNegativeAddCurseEffect { count = 3 }.Apply(_game.Hero);
        Assert.Equal([7, 8], Enumerable.Range(0, 9).Where(_game.Board.Curses.IsSlotCursed));
    }

    /// <summary>An offer that is answered again after a restart must not take another one.</summary>
    [Fact]
    public void The_same_draw_takes_the_same_blessing_also_after_others_came_and_went()
    {
        BlessInstance[] won = [.. Enumerable.Range(0, 3).Select(slot => _game.Lay(slot, "long-sword", Power))];
        _game.Owned.RemoveBlessing(won[0].InstanceID);
        BlessInstance last = _game.Lay(4, "long-sword", Power);
        // The draw picks by position, so the list must keep the order of winning although its
        // first entry was removed.
        Assert.Equal([won[1], won[2], last], _game.Owned.MyArtifacts.Values);

        _game.Driver.Open<PopupCanvasManager>();
        GameManager.Instance.SetState(GameManager.GameState.InRun);
        Text told = _game.Driver.Open<FixedCanvasManager>().panels.battlePanelRoot.firstNote;
        // A chance fixed at 0 picks the first in the list, which is now won[1].
        _game.Driver.Game.Add<IChance>(new FixedChance(0));
        new KarmaNegativeRemoveRandomBlessingEffect { count = 1 }.Apply(_game.Hero);
        Assert.Equal([won[2], last], _game.Owned.MyArtifacts.Values);
        _game.Driver.StepUntil(() => told.IsActive, 4);
        Assert.EndsWith(Game.Of<Texts>().Of(won[1].BaseData.localizedName), told.Value);

        // Two blessings are left and nine are asked for: both go, without an error. They must also
        // leave the save and the board, and may be offered again.
        new KarmaNegativeRemoveRandomBlessingEffect { count = 9 }.Apply(_game.Hero);
        Assert.Empty(_game.Owned.MyArtifacts);
        Assert.Empty(_game.Save.Runtime.blessings);
        Assert.DoesNotContain(_game.Board.GetCurrentBoardState().Cast<BlessInstance?>(), one => one is not null);
        Assert.False(
            _game.Blessings.Offers.IsBlessingBlockedForRandomOffer(won[1].BaseData.itemID, allowDiscardedFallback: true)
        );
    }

    [Fact]
    public void New_tags_break_old_lines()
    {
        BlessInstance[] line = [.. Enumerable.Range(0, 3).Select(slot => _game.Lay(slot, Power, Time, Chance, Scale))];
        // Power on all three makes slots 0, 1 and 2 one finished line. Without it the last check
        // would pass for nothing.
        foreach (BlessInstance one in line)
            one.ForceSetTag(Power);
        _game.Board.UpdateBoardState(_game.Board.GetCurrentBoardState());
        Assert.Single(_game.Board.CompletedLines);
        new KarmaNegativeAllBlessingTagsChangeEffect { oblivionChance = 0 }.Apply(_game.Hero);
        Assert.Empty(_game.Board.CompletedLines);
        Assert.All(line, one => Assert.Single(one.ActiveTags));
    }
}
