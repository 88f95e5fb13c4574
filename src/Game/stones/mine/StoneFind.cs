using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>The found stone of a floor. It is on its way into the bag before its rock is gone.</summary>
sealed class StoneFind
{
    readonly int _item;
    readonly ItemRarity _rarity;

    StoneFind(int item, ItemRarity rarity) => (_item, _rarity) = (item, rarity);

    public static HiddenMineRewardTable Table => Game.Own<Known>().Table;

    /// <summary>Null when no stone can be given now.</summary>
    public static StoneFind? TryTake()
    {
        ItemRarity rarity = Table.RollRarityForFloor(HiddenMineLocalState.FloorProgress, Game.Of<IChance>());
        int item = StonePromotion.ItemIdOf(rarity);
        StoneManager stones = StoneManager.Instance;
        if (stones.GrantByItemId(item, rollSubOptions: true) is null)
        {
            Log.Warning($"[MineWallFeature] Stone grant failed rarity={rarity} itemId={item}");
            return null;
        }
        bool isDouble =
            ShopManager.Instance.IsMiningActive && stones.GrantByItemId(item, rollSubOptions: true) is not null;
        HiddenMineLocalState.MarkStoneObtainedThisFloor();
        HiddenMineLocalState.AddFloorStone(item, isDouble ? 2 : 1);
        return new(item, rarity);
    }

    public void Show(Template? look, Vector2 place)
    {
        Sfx.PlayAt(SfxId.World_BossKillFx, place);
        Sfx.PlayAt(SfxId.World_BossKillFx2, place);
        GameManager.Instance.Run(Co_HoldBreath());
        if (look is not null && StoneManager.ResolveStoneItem(_item) is { } stone)
            Pool.Get(look, place).Need<FoundStone>().Show(stone.itemIcon, _rarity);
    }

    /// <summary>Time almost stands still for a moment, and then slowly finds back to its pace.</summary>
    static IEnumerator Co_HoldBreath()
    {
        const float BeforeSeconds = 0.02f,
            HeldSeconds = 0.1f,
            Slowest = 0.1f,
            BackSeconds = 2;
        Clock clock = Game.Current.Clock;
        var held = new object();
        yield return Wait.RealSeconds(BeforeSeconds);
        try
        {
            clock.Slow(held, Slowest);
            yield return Wait.RealSeconds(HeldSeconds);
            double from = clock.RealTime;
            while (!clock.IsRealOver(from + BackSeconds))
            {
                clock.Slow(held, Slowest + (1 - Slowest) * (float)(clock.RealTime - from) / BackSeconds);
                yield return null;
            }
        }
        finally
        {
            clock.Release(held);
        }
    }

    /// <summary>Without settings of its own, the mine pays by the first rules.</summary>
    sealed class Known
    {
        readonly HiddenMineRewardTable _first = HiddenMineRewardTable.CreateDefault();

        public HiddenMineRewardTable Table => StoneManager.Instance.Settings?.HiddenMineRewards ?? _first;
    }
}
