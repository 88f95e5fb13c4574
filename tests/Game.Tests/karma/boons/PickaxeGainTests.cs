/*
 * Turns pickaxes into gold and then into keys: five raise 3 gold to 8 and 3 keys to 5, while a
 * count of -4 changes neither.
 */
using Xunit;

public sealed class PickaxeGainTests : IDisposable
{
    readonly BoardGame _game = new();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(5, 8, 5)]
    [InlineData(-4, 3, 3)]
    public void Only_pickaxes_that_are_there_become_gold_or_keys(int pickaxes, int gold, int keys)
    {
        SaveLoadDataManager.InventoryRuntime bag = _game.Save.Runtime.inventory;
        (bag.gold, bag.keys, bag.pickaxes) = (3, 3, pickaxes);
        new KarmaPositiveConvertPickaxesToGoldEffect().Apply(_game.Hero);
        // Filled up again, so that both gains start from the same count.
        bag.pickaxes = pickaxes;
        new KarmaPositiveConvertPickaxesToResonanceEffect().Apply(_game.Hero);
        Assert.Equal((gold, keys), (bag.gold, bag.keys));
    }
}
