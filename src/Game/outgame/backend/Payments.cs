using System.Reflection;
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Payments and claims that the server hasn't granted yet. Its answer may have been lost after it had taken the price,
/// and then the player tries again. So a payment is remembered on the disk by its wish, a text that names what the
/// player wants: for ten minutes, the same wish of the same account is sent with the same key, and the server counts it
/// only once.
/// </summary>
/// <remarks>
/// Where something else than ten minutes ends a payment, its subject remembers the key itself, and says there what ends
/// it.
/// </remarks>
public sealed class Payments
{
    const string StoreKey = "Wallet.Unanswered.";
    const long RememberedMs = 600_000;

    /// <summary>Payments that were sent just now. Two buttons may begin the same one.</summary>
    readonly Dictionary<(string Uid, string Wish), Payment> _underWay = [];

    /// <summary>
    /// Keys of payments that were granted. Some of them stay on the disk for a moment, and only another start of the
    /// game reads them there.
    /// </summary>
    readonly HashSet<string> _granted = [];

    /// <summary>The request was never sent, so nothing was taken. Pressing again won't help.</summary>
    internal static BackendApiException DiskRefusal => new("payment", 0, "ERR_DISK_REFUSES", null, null, null);

    /// <summary>Makes a payment, or finds the one that was begun for the same wish.</summary>
    /// <param name="request">Gets the key, unless it brings its own.</param>
    /// <param name="wish">By default, all fields of the request.</param>
    /// <param name="newKey">The key of a first try. A repeated one keeps its old key.</param>
    public Payment Open<TRequest>(TRequest request, string? wish = null, string? newKey = null)
        where TRequest : class
    {
        string uid = AuthRuntimeContext.Uid;
        wish ??= WishOf(request);
        if (!_underWay.TryGetValue((uid, wish), out Payment? payment))
        {
            string? known = Read(uid).Find(one => one.wish == wish)?.key;
            payment = new(uid, wish, known ?? newKey ?? PurseCalls.NewKey) { IsRepeated = known is not null };
        }
        FieldInfo key = typeof(TRequest).GetField("idempotencyKey")!; // PaymentsTests finds a request without it.
        if (key.GetValue(request) is "")
            key.SetValue(request, payment.Key);
        return payment;
    }

    /// <summary>Whether this was asked for before, and nobody knows what came of it.</summary>
    /// <param name="wish">As it was given to <see cref="Open"/>.</param>
    public bool IsUnheard(string wish) => Read(AuthRuntimeContext.Uid).Exists(one => one.wish == wish);

    /// <inheritdoc cref="IsUnheard(string)"/>
    /// <param name="request">As it was given to <see cref="Open"/>, without a key.</param>
    public bool IsUnheard<TRequest>(TRequest request)
        where TRequest : class => IsUnheard(WishOf(request));

    /// <summary>
    /// How many of a thing the player has asked for without an answer: the largest such number, or 0.
    /// </summary>
    /// <param name="wishOf">The wish for so many.</param>
    public int MostUnheard(Func<int, string> wishOf, int most)
    {
        HashSet<string> unheard = [.. Read(AuthRuntimeContext.Uid).Select(static one => one.wish)];
        while (unheard.Count > 0 && most > 0 && !unheard.Contains(wishOf(most)))
            most--;
        return unheard.Count > 0 ? most : 0;
    }

    /// <summary>
    /// Sends the payment. Before that, the server is told what the player has just earned, since he may pay with it.
    /// </summary>
    public async Task<ServerAnswer<T>> Pay<T>(Payment payment, Func<Task<T>> call, bool showLoading)
        where T : class?
    {
        payment.IsUnderWay = true;
        _underWay[(payment.Uid, payment.Wish)] = payment;
        // The ten minutes count from the last try, since its answer may be lost too.
        Remember(payment);
        try
        {
            ServerAnswer<T> answer = await BackendClient.Ask(Send(), showLoading);
            // A refused payment has taken nothing, but an earlier try that wasn't answered may have.
            bool isRefusedAtOnce = answer.Refused is not null && !payment.IsRepeated;
            if (answer.Granted is not null && payment.EndsLater)
                _granted.Add(payment.Key);
            else if (answer.Granted is not null || isRefusedAtOnce)
                Close(payment);
            else if (answer.IsUnanswered)
            {
                // The machine may have slept since it was sent, and the player only now reads that he can try again.
                Remember(payment);
                // The price may have been taken all the same, so the balances are read anew.
                RewardSettlement.RecoverAuthority(RewardSettlement.ReplayRecoveryDomains);
            }
            return answer;
        }
        finally
        {
            payment.IsUnderWay = false;
            _underWay.Remove((payment.Uid, payment.Wish));
        }

        async Task<T> Send()
        {
            await DurableOutboundQueue.FinishFlushAsync(payment.Uid);
            // If the key isn't on the disk, a repeated try after a restart would have a new key and pay twice.
            if (!Game.Of<KeyValueStore>().Flush())
                throw DiskRefusal;
            return await call();
        }
    }

    /// <summary>
    /// Called when somebody is about to get what he has paid for. Once the save has it, the payment is forgotten. If
    /// the game ends earlier, he gets it for the same payment after the next start.
    /// </summary>
    public async Task ForgetOnceSaved()
    {
        string uid = AuthRuntimeContext.Uid;
        // The caller gives it first.
        await Task.Yield();
        if (await SaveLoadDataManager.Instance.SaveToDisk())
            ForgetGranted(uid);
    }

    /// <summary>Forgets all payments that were granted, also those that end later.</summary>
    public void ForgetGranted(string uid) => Write(uid, Read(uid));

    /// <summary>The wish of a request that names none of its own.</summary>
    public static string WishOf<TRequest>(TRequest request)
        where TRequest : class => $"{typeof(TRequest).Name}/{Game.Own<WireJson>().Write(request)}";

    /// <summary>Keeps the key for ten minutes from now on.</summary>
    void Remember(Payment payment)
    {
        List<Kept> open = Read(payment.Uid);
        open.RemoveAll(one => one.wish == payment.Wish);
        open.Add(
            new()
            {
                wish = payment.Wish,
                key = payment.Key,
                atMs = DailyResetPolicy.NowUtcMs,
            }
        );
        Write(payment.Uid, open);
    }

    void Close(Payment payment)
    {
        List<Kept> open = Read(payment.Uid);
        open.RemoveAll(one => one.wish == payment.Wish);
        Write(payment.Uid, open);
    }

    List<Kept> Read(string uid)
    {
        List<Kept> kept = StoredJson.Read<All>(StoreKey + uid)?.open ?? [];
        kept.RemoveAll(payment =>
            _granted.Contains(payment.key) || Math.Abs(DailyResetPolicy.NowUtcMs - payment.atMs) > RememberedMs
        );
        return kept;
    }

    static void Write(string uid, List<Kept> open)
    {
        if (open.Count == 0)
            StoredJson.Delete(StoreKey + uid);
        else
            StoredJson.Write(StoreKey + uid, new All { open = open });
    }

    sealed class All
    {
        public List<Kept> open = [];
    }

    sealed class Kept
    {
        public string wish = "",
            key = "";

        /// <summary>When the payment was last asked for, in milliseconds since 1970.</summary>
        public long atMs;
    }
}

/// <param name="Wish">What tells this payment from others.</param>
public sealed record Payment(string Uid, string Wish, string Key)
{
    public bool IsUnderWay { get; internal set; }

    /// <summary>The payment was asked for before, and nobody knows what came of it.</summary>
    public bool IsRepeated { get; init; }

    /// <summary>
    /// This device still has to give or show what was paid for, when the server has granted it. If the game ends before
    /// that, the player pays nothing for another try. So whoever asked for it calls
    /// <see cref="Payments.ForgetOnceSaved"/> or <see cref="Payments.ForgetGranted"/>.
    /// </summary>
    public bool EndsLater { get; set; }
}
