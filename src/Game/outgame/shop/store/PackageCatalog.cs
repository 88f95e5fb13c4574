using Engine;
using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.IAP;

/// <summary>
/// The packages that the server sells to this account in its release channel. After a change of either it is empty
/// until it has been read anew.
/// </summary>
public sealed class PackageCatalog
{
    Dictionary<string, PackageEntry> _packages = new(StringComparer.Ordinal);

    /// <summary>
    /// Our id of each product, by its name in the store. Also of those that are no longer sold, since the store may
    /// still speak of their orders.
    /// </summary>
    readonly Dictionary<string, string> _idsOfStore = new(StringComparer.Ordinal);
    string? _readFor;

    /// <summary>The old catalog was dropped, and nobody knows yet what is offered instead.</summary>
    public bool IsRefreshing { get; private set; }

    public bool IsRead => _readFor is not null;
    public bool IsCurrent => _readFor == ReleaseChannelContext.Channel;

    public IReadOnlyCollection<PackageEntry> All => _packages.Values;

    public PackageEntry? Find(string? id) => _packages.GetValueOrDefault(id ?? "");

    /// <summary>Our id of a product, which the store may know by another name.</summary>
    public string IdOf(string storeId) => _idsOfStore.GetValueOrDefault(storeId, storeId);

    /// <returns>Whether an answer came that counts.</returns>
    public async Task<bool> Read(bool isForced)
    {
        string channel = ReleaseChannelContext.Channel;
        var wish = new IapPackageCatalogRequest
        {
            releaseChannel = channel,
            appVersion = Application.Version,
            platform = IAPManager.GetCurrentPlatformToken(),
        };
        ServerAnswer<IapPackageCatalogResponse> told = await BackendClient.Ask(
            BackendClients.Iap.GetPackageCatalogAsync(wish, isForced, CancellationToken.None)
        );
        if (told.Granted is not { } answer || channel != ReleaseChannelContext.Channel)
            return false;
        Take(answer);
        _readFor = channel;
        IsRefreshing = false;
        LimitedPackageCampService.ReapplyOfferTimesToCatalog();
        StoreNews.Now.TellCatalog();
        return true;
    }

    /// <param name="reason">For those who read logs.</param>
    public void Forget(string reason)
    {
        if (IsRead)
        {
            IsRefreshing = true;
            Log.Info($"[store] the packages are forgotten: {reason}");
        }
        _readFor = null;
        _packages = new(StringComparer.Ordinal);
        StoreNews.Now.TellCatalog();
    }

    public List<PackageEntry> OfCategory(string category) =>
        [
            .. _packages
                .Values.Where(package => PackageWords.CategoryOf(package.Category) == PackageWords.CategoryOf(category))
                .OrderBy(static package => package.DisplayOrder),
        ];

    public List<PackageEntry> OfRawCategory(string category) =>
        string.IsNullOrWhiteSpace(category)
            ? []
            :
            [
                .. _packages
                    .Values.Where(package => package.Category.Equals(category, StringComparison.OrdinalIgnoreCase))
                    .OrderBy(static package => package.Id, StringComparer.Ordinal),
            ];

    void Take(IapPackageCatalogResponse answer)
    {
        _packages = new(StringComparer.Ordinal);
        foreach (PackageEntry row in answer.Packages)
        {
            if (row.InternalProductId.Length > 0)
                row.Id = row.InternalProductId;
            if (row.Id.Length == 0 || row is not { archived: false, active: true, visible: true, enabled: true })
                continue;
            if (row.StoreProductId.Length == 0)
                row.StoreProductId = row.Id;
            // Some answers begin the names of these two fields with a small letter.
            if (row.EfficiencyMultiplier < 1)
                row.EfficiencyMultiplier = Math.Max(0, row.efficiencyMultiplier);
            row.Limited ??= row.limited;
            row.Rewards = Merge(row.Rewards);
            _packages[row.Id] = row;
            _idsOfStore[row.StoreProductId] = row.Id;
        }
    }

    /// <summary>Keeps one reward of each name: the amount of the last, at the place of the first.</summary>
    static List<PackageReward> Merge(List<PackageReward> told)
    {
        var rewards = new List<PackageReward>();
        foreach (PackageReward entry in told)
        {
            if (entry.Type.Length == 0 || entry.Amount < 1)
                continue;
            if (rewards.Find(reward => reward.Type == entry.Type) is { } before)
                before.Amount = entry.Amount;
            else
                rewards.Add(entry);
        }
        return rewards;
    }
}
