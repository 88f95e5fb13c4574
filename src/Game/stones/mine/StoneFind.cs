/*
 * Rolls a rarity for the current floor, grants the matching stone and later plays its discovery.
 * The constructor is private, so an instance exists only after TryTake has granted a stone. The
 * rock keeps that instance and calls Show while it breaks, which grants nothing more.
 */
using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>The stone of a floor, once it is found. It belongs to the player before its rock breaks.</summary>
sealed class StoneFind
{
    readonly StoneItem _item;
    readonly ItemRarity _rarity;

    StoneFind(StoneItem item, ItemRarity rarity) => (_item, _rarity) = (item, rarity);

    /// <summary>Null when no stone can be given now.</summary>
    public static StoneFind? TryTake()
    {
        ItemRarity rarity = MineRewards.Table.RollRarityForFloor(
            HiddenMineLocalState.FloorProgress,
            Game.Of<IChance>()
        );
        int item = StonePromotion.ItemIdOf(rarity);
        StoneManager stones = StoneManager.Instance;
        // A failed grant returns before the floor is marked, so a later blow can try again.
        if (stones.GrantByItemId(item, rollSubOptions: true) is not { } found)
        {
            Log.Warning($"[MineWallFeature] Stone grant failed rarity={rarity} itemId={item}");
            return null;
        }
        // The second grant is tried for members only. If it fails, the first stone stays and the
        // floor's list notes 1 instead of 2.
        bool isDouble = MineRewards.AreDouble && stones.GrantByItemId(item, rollSubOptions: true) is not null;
        HiddenMineLocalState.MarkStoneObtainedThisFloor();
        HiddenMineLocalState.AddFloorStone(item, isDouble ? 2 : 1);
        return new(found.Data, rarity);
    }

    public void Show(Template look, Vector2 place)
    {
        Sfx.PlayAt(SfxId.World_BossKillFx, place);
        Sfx.PlayAt(SfxId.World_BossKillFx2, place);
        GameManager.Instance.Run(Co_HoldBreath());
        Pool.Get(look, place).Need<FoundStone>().Show(_item.itemIcon, _rarity);
    }

    /// <summary>Time almost stands still for a moment, and then slowly gets back to its usual pace.</summary>
    static IEnumerator Co_HoldBreath()
    {
        const float BeforeSeconds = 0.02f,
            HeldSeconds = 0.1f,
            Slowest = 0.1f,
            BackSeconds = 2;
        Clock clock = Game.Current.Clock;
        // A fresh object marks this slowdown, so the release below names the same holder.
        var held = new object();
        yield return Wait.RealSeconds(BeforeSeconds);
        try
        {
            clock.Slow(held, Slowest);
            yield return Wait.RealSeconds(HeldSeconds);
            double from = clock.RealTime;
            while (!clock.IsRealOver(from + BackSeconds))
            {
                // The pace rises evenly over real time: after 1 of the 2 seconds it is 0.1 + 0.9 *
                // 0.5 = 0.55.
                clock.Slow(held, Slowest + (1 - Slowest) * (float)(clock.RealTime - from) / BackSeconds);
                yield return null;
            }
        }
        finally
        {
            // Stands in finally so that an exception in the loop can't leave the clock slowed.
            clock.Release(held);
        }
    }
}
