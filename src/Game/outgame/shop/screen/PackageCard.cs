using Engine;
using OutGame.IAP;

/// <summary>A package with its first rewards, its price, and a tag that tells how much it is worth.</summary>
public sealed class PackageCard : Component, IChecked
{
    /// <summary>No more have room beside the price.</summary>
    const int MostRewards = 3;

    public required Image back;
    public required Text title,
        left,
        worth,
        price;
    public required Box worthTag,
        rewards,
        soldOut;
    public required Button buy;
    public required Template reward;

    /// <summary>The ground for each of <see cref="PackagePage.Rounds"/>.</summary>
    public required Picture[] backs;

    readonly List<PackageRewardSlotView> _rewards = [];
    string _product = "";

    public void Check(ContentCheck check) => check.That(backs.Length == PackagePage.Rounds.Count, backs.Length);

    /// <param name="round">Its place in <see cref="PackagePage.Rounds"/>.</param>
    public void Show(PackageEntry package, int round)
    {
        _product = package.Id;
        Object.Name = package.Id;
        back.picture = backs[round];
        title.WriteBy(() => TitleOf(package));
        worthTag.Object.IsOn = package.EfficiencyMultiplier > 0;
        worth.Show("shop.worth", package.EfficiencyMultiplier);
        bool isOpen = ShopManager.Instance.Packages.CanBuy(package.Id);
        buy.Object.IsOn = isOpen;
        soldOut.Object.IsOn = !isOpen;
        price.WriteBy(() => IAPManager.Instance.PriceOrOrder(package.Id));
        int count = Math.Min(package.Rewards.Count, MostRewards);
        while (_rewards.Count < count)
            _rewards.Add(reward.Copy(rewards.Object).Need<PackageRewardSlotView>());
        for (int i = 0; i < _rewards.Count; i++)
        {
            _rewards[i].Object.IsOn = i < count;
            if (i < count)
                _rewards[i].Show(package.Rewards[i].Type, package.Rewards[i].Amount);
        }
    }

    protected override void Created() => buy.Authored += () => IAPManager.Instance.Purchase(_product);

    /// <summary>The name of the package, with how often it was bought.</summary>
    static string TitleOf(PackageEntry package)
    {
        string name = package.Name.Length == 0 ? package.Id : Game.Of<Texts>().Get(package.Name);
        PackagePurchaseAvailabilityState? state = ShopManager.Instance.Packages.Find(package.Id);
        int limit = state?.LimitCount ?? package.LimitCount;
        return limit < 1
            ? name
            : Game.Of<Texts>().Format("shop.progress", name, Math.Clamp(state?.PurchasedCount ?? 0, 0, limit), limit);
    }
}
