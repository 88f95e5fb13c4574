/// <summary>A simple view of the balances in the save, which <see cref="UserCurrencyManager"/> changes.</summary>
public sealed partial class WalletManager : Singleton<WalletManager>
{
    /// <summary>
    /// Looked up on each access, so the balances below keep no copy and show what Wallet last
    /// wrote, even before the server has answered.
    /// </summary>
    static ServerAuthorityData Server => SaveLoadDataManager.Instance.Server;
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    public int StarGem => Server.starGem;
    /// <summary>
    /// May be above the maximum, because refills can go beyond it; SatietyGauge caps its filling at
    /// 1 for that.
    /// </summary>
    public int Satiety => Server.satiety;
    public int GoldenKey => Server.goldenKey;
    public int DimensionKey => Server.dimensionKey;
    public int RootKey => Server.rootKey;
    public int StarSeed => Server.starSeed;
    public int Grindstone => Server.grindstone;
    public int PhantasmStone => Server.phantasmStone;
    public int CrystalStone => Server.crystalStones;
    public int CrystalFragment => Server.crystalFragments;
}
