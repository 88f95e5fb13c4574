/*
 * Hears through the card's listener of each destructible that breaks, lays a trap on its cell and
 * sets the trap's damage from the card.
 */
using Engine;

/// <summary>Leaves a bomb wherever something in a room breaks.</summary>
public sealed class KarmaNegativeObstacleJerrySpawnEffect : KarmaNegativeEffect
{
    public required Template jerryTrapPrefab;

    /// <summary>The damage, in percent of the hero's highest health.</summary>
    public required float maxHpPercent;

    public override void Begin(WorkingCard card)
    {
        KarmaManager karma = KarmaManager.Instance;
        card.Listen(() => karma.OnDestructibleBroken += LayBomb, () => karma.OnDestructibleBroken -= LayBomb);

        void LayBomb(GridFeature broken)
        {
            // Without a cell, or when Lay returns null, there is no trap to set up and the card
            // isn't shown.
            if (
                broken.ThisGrid is not { } cell
                || CursedTraps.Lay(jerryTrapPrefab, cell, broken.OwnRoom) is not { } trap
            )
                return;
            // The trap takes a fraction, the field holds percent: 15 becomes 0.15.
            trap.Object.Need<TrapJerry>().SetMaxHpFraction(maxHpPercent / 100);
            card.ShowOn(trap);
        }
    }

    public override object[] GetDescriptionArguments() => [(int)MathF.Round(maxHpPercent)];
}
