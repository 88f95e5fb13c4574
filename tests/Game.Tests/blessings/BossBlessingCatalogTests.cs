/*
 * Checks which unlocked blessings are still pending as boss rewards, using a bare game whose item
 * database holds four records and must be set before the catalog is asked.
 */
using Engine;
using Xunit;

public sealed class BossBlessingCatalogTests
{
    [Fact]
    public void Rewards_wait_in_the_order_in_which_blessings_were_unlocked()
    {
        using var game = new Game(log: new TestLog());
        new SceneObject("Data").Add<DataManager>().ItemDB = new(
            [
                Bless(1001, BlessUnlockSource.Standard),
                Bless(1171, BlessUnlockSource.BossKill),
                Bless(1177, BlessUnlockSource.BossKill),
                Bless(1180, BlessUnlockSource.BossKill),
            ],
            commonItem: null
        );
        // The ids 0 and 9999 have no record, 1001 is no boss blessing, and the callback says that
        // 1177 is done with. The rest keep their order, and the repeated 1171 stays twice.
        Assert.Equal(
            [1180, 1171, 1171],
            BossBlessingCatalog.GetPendingBlessings([1180, 0, 1001, 1171, 1177, 9999, 1171], id => id == 1177)
        );
        Assert.Empty(BossBlessingCatalog.GetPendingBlessings(null, _ => false));
    }

    static Bless Bless(int id, BlessUnlockSource source) =>
        new()
        {
            itemID = id,
            unlockSource = source,
            buffEffect = new(),
            localizedName = null,
            itemCategory = ItemCategory.Blessing,
            itemIcon = null,
        };
}
