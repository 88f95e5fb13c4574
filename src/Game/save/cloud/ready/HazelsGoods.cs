/// <summary>What Hazel has sold him for one run, such as health, attack or holy water.</summary>
public sealed class HazelsGoods : ReadyThing
{
    /// <summary>
    /// Only the fields that Copy knows count, so stones in the same inventory don't make goods
    /// ready. Water that has already lifted its curses does.
    /// </summary>
    public override bool LiesReadyIn(ActiveRunData run) => !ReadyInventory.IsEmpty(GoodsAmong(ReadyInventory.Of(run)));

    /// <summary>
    /// A matching print isn't enough: the same goods bought again after another run would look like
    /// those in the copy. So the number of runs has to match, too.
    /// </summary>
    public override bool WasIn(CopiedThings copy, GameSaveData save) =>
        copy.Runs == ReadyInventory.RunsBefore(save)
        && (copy.Goods == PrintOf(save.activeRun) || copy.Goods == OldMarks.PrintOfGoods(save.activeRun));

    public override void TakeFromElsewhere(ActiveRunData from, ActiveRunData to)
    {
        RunInventory goods = ReadyInventory.Of(from),
            ready = ReadyInventory.Of(to);
        // Read before Copy overwrites it: the board here stays, so the curses gone from it count,
        // not those lifted on the other one.
        int lifted = ready.karmaShopSessionCursesRemovedCount;
        Copy(goods, ready);
        // With 3 bought and 2 lifted here, 2 count as removed and 1 waits; with 5 lifted, 3 and 0.
        // BoughtStones pours again if it takes over the other board.
        HolyWater.Pour(ready, HolyWater.BoughtIn(goods), lifted);
    }

    public override void CopyWithinGame(ActiveRunData from, ActiveRunData to) =>
        Copy(ReadyInventory.Of(from), ReadyInventory.Of(to));

    /// <summary>The <see cref="Fingerprint"/> of those that he has bought last.</summary>
    public static string PrintOf(ActiveRunData run) => Fingerprint.Of(GoodsAmong(ReadyInventory.LastOf(run)));

    /// <summary>For new fields the same holds as for those of <see cref="CampMerge"/>.</summary>
    public static void Copy(RunInventory from, RunInventory to)
    {
        // Values are set, not added, so empty goods clear those in the target. A field left out
        // here would also be missing from PrintOf and LiesReadyIn.
        to.karmaShopGrantGold = from.karmaShopGrantGold;
        to.karmaShopGrantKeys = from.karmaShopGrantKeys;
        to.karmaShopGrantPickaxes = from.karmaShopGrantPickaxes;
        to.karmaShopPermHp = from.karmaShopPermHp;
        to.karmaShopPermAttack = from.karmaShopPermAttack;
        to.karmaShopPermDefence = from.karmaShopPermDefence;
        to.karmaShopPermCritRate = from.karmaShopPermCritRate;
        to.karmaShopPermCritDamage = from.karmaShopPermCritDamage;
        to.karmaShopPermMoveSpeed = from.karmaShopPermMoveSpeed;
        to.karmaShopPermAttackSpeed = from.karmaShopPermAttackSpeed;
        to.karmaShopPermCooldown = from.karmaShopPermCooldown;
        to.karmaShopPermRange = from.karmaShopPermRange;
        to.karmaShopPermChargeTime = from.karmaShopPermChargeTime;
        to.karmaShopPermDamageReductionRate = from.karmaShopPermDamageReductionRate;
        to.karmaShopPermCurseCount = from.karmaShopPermCurseCount;
        to.karmaShopPermShield = from.karmaShopPermShield;
        to.karmaShopPendingCurseRemovals = from.karmaShopPendingCurseRemovals;
        to.karmaShopSessionCursesRemovedCount = from.karmaShopSessionCursesRemovedCount;
    }

    static RunInventory GoodsAmong(RunInventory bought)
    {
        var goods = new RunInventory();
        Copy(bought, goods);
        return goods;
    }
}
