/*
 * Checks that the gain in power promised before a change is what the hero has gained once it is
 * made. The constructor puts in a warrior whose stats serve for the promises, and the changes pile
 * up on him: a necklace is worn, then the slots and the astra stats gain a level one after
 * another. Try takes the power before and after a change and compares the difference with the
 * promise.
 */
using Xunit;
using static EquipmentGame;

public sealed class CombatPowerSnapshotsTests : IDisposable
{
    /// <summary>Its shield counts as well, which is no stat.</summary>
    const int ShieldNecklace = Drop + 3003;

    readonly EquipmentGame _game = new(scene: "ground");
    readonly AttributeSystem _stats;

    public CombatPowerSnapshotsTests() => _stats = _game.Driver.Put<Player>("warrior", 4, 4).AttributeSystem;

    /// <summary>
    /// Gives -1 when no power can be read, so a failed read on one side of a change spoils the
    /// difference.
    /// </summary>
    static int Power => CombatPowerSnapshots.TryRoundActiveCombatPower(out int power) ? power : -1;

    public void Dispose() => _game.Dispose();

    /// <summary>The last slot also brings the bonus of all four.</summary>
    [Fact]
    public void What_screens_promise_is_what_the_hero_gets()
    {
        EquipmentManager gear = _game.Equipment;
        AstraManager astra = AstraManager.Instance;
        gear.slotStatBonusPerLevel = 1;
        gear.slotSetBonusConfig = new()
        {
            rows =
            [
                new()
                {
                    minLevelAllSlots = 1,
                    effects =
                    [
                        new()
                        {
                            statType = StatType.Hp,
                            modifierType = ModifierType.Percent,
                            value = 0.5f,
                        },
                    ],
                },
            ],
        };
        // The necklace stays in the bag when the other four are worn, and the next step counts on
        // finding it first there.
        _game.Give(Pearl, Drop, Ruby, Gem, ShieldNecklace).Wear(Pearl, Drop, Ruby, Gem);
        Try(gear.GainOf(_stats, gear.Inventory[0]), () => _game.Wear(ShieldNecklace));
        foreach (EquipmentType slot in Enum.GetValues<EquipmentType>())
            Try(gear.GainOfLevel(_stats, slot), () => gear.ApplyOptimisticSlotLevel(slot, 1));
        // TakeLevels gets totals, not steps: the stat whose turn it is gets its present level plus
        // one, the other its present level. The promise is an argument of Try, so it is worked out
        // before the change.
        foreach (AstraStatType stat in Enum.GetValues<AstraStatType>())
            Try(astra.GainOfLevel(_stats, stat), () =>
                astra.TakeLevels(
                    astra.AttackLevel + (stat == AstraStatType.Attack ? 1 : 0),
                    astra.HpLevel + (stat == AstraStatType.Hp ? 1 : 0)
                )
            );
    }

    static void Try(int promised, Action change)
    {
        int before = Power;
        change();
        Assert.Equal(promised, Power - before);
        // A promise of 0 would also match a change that did nothing.
        Assert.NotEqual(0, promised);
    }
}
