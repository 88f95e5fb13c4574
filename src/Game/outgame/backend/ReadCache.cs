using System.Diagnostics.CodeAnalysis;
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Keeps the newest answer to one question. Callers that ask at the same time share one request. If something has
/// changed while an answer was on its way, nobody gets it, and the question is asked again.
/// <para/>
/// It sees by itself when another account plays, when the player has played on another device, and when a new day has
/// begun. Whatever else makes an answer old, its owner tells by <see cref="Expire"/>, <see cref="Invalidate"/> or
/// <see cref="Update"/>.
/// </summary>
/// <param name="lifetimeOf">
/// How long an answer serves again. With zero, only callers that ask at the same time share one.
/// </param>
/// <param name="isGranted">Recognises refusals: they are returned to the caller, but not kept.</param>
public sealed class ReadCache<TResp>(Func<TResp, TimeSpan> lifetimeOf, Func<TResp, bool>? isGranted = null)
    where TResp : class?
{
    readonly Dictionary<string, Known> _known = [];

    public ReadCache(TimeSpan ttl, Func<TResp, bool>? isGranted = null)
        : this(_ => ttl, isGranted) { }

    /// <summary>Called once with each answer that is kept, before anybody gets it.</summary>
    public Action<TResp>? TakeOver { get; init; }

    /// <summary>The last answer for each key, however old it is.</summary>
    public IEnumerable<TResp> All => _known.Values.Select(static known => known.Last).OfType<TResp>();

    /// <param name="fetch">
    /// Begins the request and returns at once. Others may wait for the same answer, so this caller's
    /// <paramref name="ct"/> must not cancel the request.
    /// </param>
    public Task<TResp> GetAsync(Func<Task<TResp>> fetch, bool forceRefresh, CancellationToken ct) =>
        GetAsync("", fetch, forceRefresh, ct);

    /// <summary>For a question that can be asked about several things: each key has an answer of its own.</summary>
    /// <inheritdoc cref="GetAsync(Func{Task{TResp}}, bool, CancellationToken)"/>
    public Task<TResp> GetAsync(string key, Func<Task<TResp>> fetch, bool forceRefresh, CancellationToken ct) =>
        Get(Of(key), fetch, forceRefresh, ct).WaitAsync(ct);

    /// <summary>
    /// The last answer, however old it is, for a screen that would rather show that than nothing. Null if there is none
    /// for this account, or if it was invalidated.
    /// </summary>
    public TResp? Last(string key = "") => _known.GetValueOrDefault(key)?.Last;

    /// <summary>The last answer, as long as it serves without a new request.</summary>
    public TResp? Fresh(string key = "") => _known.GetValueOrDefault(key)?.Fresh;

    /// <summary>Keeps an answer that came another way, such as the new state after a change.</summary>
    public void Update(TResp value, string key = "")
    {
        if (!IsWorthKeeping(value))
            return;
        Known known = Of(key);
        known.CatchUp();
        known.Expire();
        Keep(known, value);
    }

    /// <summary>Lets the next caller ask anew. Until then the old answers can still be seen.</summary>
    public void Expire()
    {
        foreach (Known known in _known.Values)
            known.Expire();
    }

    /// <summary>Forgets all answers, since they are wrong by now.</summary>
    public void Invalidate()
    {
        foreach (Known known in _known.Values)
            known.Forget();
    }

    public void Invalidate(string key) => _known.GetValueOrDefault(key)?.Forget();

    Known Of(string key) => _known.TryGetValue(key, out Known? known) ? known : _known[key] = new();

    async Task<TResp> Get(Known known, Func<Task<TResp>> fetch, bool forceRefresh, CancellationToken ct)
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        if (forceRefresh && !ct.IsCancellationRequested)
            known.Expire();
        while (true)
        {
            ct.ThrowIfCancellationRequested();
            if (known.Fresh is { } fresh)
                return fresh;
            Task<TResp> asked = known.Asked is { IsCompleted: false } shared ? shared : known.Asked = Ask(known, fetch);
            int edition = known.Edition;
            TResp answer = await asked;
            AccountScopedCacheCoordinator.ThrowIfLeft(account);
            if (edition == known.Edition)
                return answer;
            // A change may have brought a newer one; otherwise we ask again.
            if (known.Newest is { } newer)
                return newer;
        }
    }

    async Task<TResp> Ask(Known known, Func<Task<TResp>> fetch)
    {
        int edition = known.Edition;
        TResp answer = await fetch();
        known.CatchUp();
        if (edition == known.Edition && IsWorthKeeping(answer))
            Keep(known, answer);
        return answer;
    }

    void Keep(Known known, TResp answer)
    {
        known.Keep(answer, lifetimeOf(answer));
        TakeOver?.Invoke(answer);
    }

    bool IsWorthKeeping([NotNullWhen(true)] TResp? answer) => answer is not null && isGranted?.Invoke(answer) != false;

    /// <summary>What is known for one key.</summary>
    sealed class Known
    {
        (int Account, int Answers, string Day) _seen = Now;
        TResp? _last;
        TimeSpan _since,
            _lifetime;
        bool _isOld = true;

        public Task<TResp>? Asked { get; set; }

        /// <summary>Grows whenever an answer that is on its way has become too old.</summary>
        public int Edition { get; private set; }

        public TResp? Last => _seen.Account == AccountScopedCacheCoordinator.CurrentGeneration ? _last : null;

        /// <summary>The last answer, if nothing has changed since.</summary>
        public TResp? Newest => _isOld ? null : Last;

        public TResp? Fresh
        {
            get
            {
                CatchUp();
                return Game.Current.Clock.SinceStart - _since < _lifetime ? Newest : null;
            }
        }

        static (int, int, string) Now =>
            (
                AccountScopedCacheCoordinator.CurrentGeneration,
                AccountScopedCacheCoordinator.AnswerGeneration,
                DailyResetPolicy.DayKey()
            );

        public void CatchUp()
        {
            (int Account, int Answers, string Day) now = Now;
            if (now == _seen)
                return;
            if (now.Account != _seen.Account)
                _last = null;
            _seen = now;
            Expire();
        }

        public void Keep(TResp answer, TimeSpan lifetime)
        {
            _last = answer;
            _since = Game.Current.Clock.SinceStart;
            _lifetime = lifetime;
            _isOld = false;
        }

        public void Expire()
        {
            Edition++;
            Asked = null;
            _isOld = true;
        }

        public void Forget()
        {
            Expire();
            _last = null;
        }
    }
}
