using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>How often each package may still be bought, as the server last told it.</summary>
public sealed class PackagesLeft : IShopPart
{
    /// <summary>Always read anew. Callers only share an answer that is on its way.</summary>
    readonly ReadCache<Answer?> _told;

    public PackagesLeft() => _told = new(TimeSpan.Zero) { TakeOver = _ => TellRead() };

    /// <summary>Raised for each new answer, and when everything was forgotten.</summary>
    public event Action? Changed;

    /// <summary>How often the server was asked.</summary>
    public int Questions { get; private set; }

    /// <summary>The server's time in seconds since 1970; null until it has said it.</summary>
    public long? ServerNow => _told.Last()?.ServerNow;

    public PackagePurchaseAvailabilityState? Find(string product) => _told.Last()?.States.GetValueOrDefault(product);

    /// <summary>
    /// Whether a package can be bought. True as long as nobody knows better, since the server has the last word.
    /// </summary>
    public bool CanBuy(string product) => Find(product) is not { CanPurchase: false };

    Task IShopPart.ReadForCamp(bool isForced) => Read(isForced);

    /// <param name="isForced">
    /// True when only a new question will do: one that is under way may not know yet of what was just bought.
    /// </param>
    /// <returns>Whether an answer came that counts.</returns>
    public async Task<bool> Read(bool isForced = false) =>
        (await BackendClient.Ask(_told.GetAsync(Ask, isForced, CancellationToken.None))).Granted is not null;

    /// <summary>Forgets everything, since another account or channel comes.</summary>
    public void Forget()
    {
        _told.Invalidate();
        Changed.Tell("shop");
    }

    async Task<Answer?> Ask()
    {
        Questions++;
        IapPackagePurchaseAvailabilityResponse told = await BackendClients.Iap.GetPackagePurchaseAvailabilityAsync(
            new() { releaseChannel = ReleaseChannelContext.Channel, appVersion = Application.Version },
            CancellationToken.None
        );
        // An answer without a time is empty. That doesn't mean that every package may be bought.
        return DateTimeOffset.TryParse(
            told.ServerTimeUtc,
            CultureInfo.InvariantCulture,
            DateTimeStyles.AssumeUniversal,
            out DateTimeOffset time
        )
            ? new(told.Products, time)
            : null;
    }

    void TellRead()
    {
        Changed.Tell("shop");
        IAPManager.NotifyPackagePurchaseStateRefreshed();
    }

    sealed class Answer(List<IapPackagePurchaseAvailabilityEntryFb> products, DateTimeOffset time)
    {
        readonly TimeSpan _at = Game.Current.Clock.SinceStart;

        public long ServerNow => (time + (Game.Current.Clock.SinceStart - _at)).ToUnixTimeSeconds();

        public IReadOnlyDictionary<string, PackagePurchaseAvailabilityState> States { get; } =
            products
                .Where(static entry => !string.IsNullOrWhiteSpace(entry.ProductId))
                .GroupBy(static entry => entry.ProductId)
                .ToDictionary(static entries => entries.Key, static entries => StateOf(entries.Last()));

        static PackagePurchaseAvailabilityState StateOf(IapPackagePurchaseAvailabilityEntryFb entry) =>
            new()
            {
                ProductId = entry.ProductId,
                CanPurchase = entry.CanPurchase,
                NextEligibleAt = entry.NextEligibleAt,
                PurchasedCount = entry.PurchasedCount,
                LimitCount = entry.LimitCount,
                Pickups = entry.Pickups,
            };
    }
}
