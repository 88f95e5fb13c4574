using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// The boards of prizes that are open, and what this player has drawn from each. When one follows another, a message of
/// the server has them read anew (<see cref="PushReactions"/>).
/// </summary>
public sealed class PrizeBoards : IShopPart
{
    const int Tries = 3;
    const float PauseSeconds = 0.5f,
        AgainAfterSeconds = 15;

    /// <summary>
    /// What the player sees, which may be older than the server's answer: a prize leaves the board only once its light
    /// has stopped there.
    /// </summary>
    Dictionary<string, List<int>> _drawn = [];
    Task? _reading;
    bool _isForced;
    double _askAgainAt;

    public IReadOnlyList<DimensionBannerData> All { get; private set; } = [];
    public bool IsFetched { get; private set; }
    public bool IsProgressFetched { get; private set; }

    /// <summary>The first board of prizes, also when its last day is over; null while there is none.</summary>
    public DimensionBannerData? First => All.FirstOrDefault(static banner => banner.Enabled);

    public event Action? Changed,
        ProgressChanged;

    /// <param name="force">
    /// True when only a new answer will do. If that is wanted while the boards are being read, they are read once more,
    /// for all who ask.
    /// </param>
    public Task Read(bool force)
    {
        _isForced |= force;
        return _reading is { IsCompleted: false } ? _reading : _reading = ReadWhileForced();
    }

    Task IShopPart.ReadForCamp(bool isForced) => Task.WhenAll(Read(force: false), ReadProgress(isForced));

    /// <summary>Asks again as long as nobody has told of any boards, since the line may be back.</summary>
    void IShopPart.Look(Clock clock)
    {
        if (!IsFetched && _reading is { IsCompleted: true } && clock.IsRealOver(_askAgainAt))
            Read(force: false).Watch("asking for the boards of prizes");
    }

    /// <param name="isForced">True when the player may have drawn on another device.</param>
    public async Task ReadProgress(bool isForced = false)
    {
        ServerAnswer<GachaDimensionSummonProgressResponse> answer = await BackendClient.Ask(
            BackendClients.Gacha.GetDimensionSummonProgressAsync(isForced, CancellationToken.None)
        );
        if (answer.Granted is not { } told)
            return;
        Dictionary<string, List<int>> drawn = [];
        foreach (GachaDimensionSummonProgressEntryFb board in told.entries)
            if (board.bannerId.Length > 0)
                drawn[board.bannerId] = board.drawnIndices;
        _drawn = drawn;
        IsProgressFetched = true;
        ProgressChanged.Tell("summons");
    }

    /// <summary>The places of the board from which the prize is gone.</summary>
    public IReadOnlyList<int> DrawnFrom(string? banner) => banner is null ? [] : _drawn.GetValueOrDefault(banner) ?? [];

    /// <summary>Takes the places that are empty after a draw.</summary>
    public void TakeProgress(string banner, List<int> drawn)
    {
        _drawn[banner] = drawn;
        ProgressChanged.Tell("summons");
    }

    public void Forget()
    {
        _reading = null;
        _isForced = false;
        All = [];
        IsFetched = false;
        _drawn = [];
        IsProgressFetched = false;
        PrizeBoardGuests.Show([]);
        Changed.Tell("summons");
        ProgressChanged.Tell("summons");
    }

    async Task ReadWhileForced()
    {
        do
        {
            bool isForced = _isForced;
            _isForced = false;
            await ReadNow(isForced);
        } while (_isForced);
    }

    async Task ReadNow(bool force)
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        for (int failures = 0; failures < Tries; failures++)
        {
            if (failures > 0)
            {
                await Task.Delay(TimeSpan.FromSeconds(failures * PauseSeconds), Game.Current.Clock);
                AccountScopedCacheCoordinator.ThrowIfLeft(account);
            }
            ServerAnswer<GachaDimensionSummonConfigResponse?> answer = await BackendClient.Ask(
                BackendClients.Gacha.GetDimensionSummonConfigAsync(force || failures > 0, CancellationToken.None)
            );
            if (answer.Granted is { ok: true } told)
            {
                Take(told);
                return;
            }
        }
        _askAgainAt = Game.Current.Clock.RealTime + AgainAfterSeconds;
        Log.Warning("[summons] the boards of prizes could not be read");
    }

    void Take(GachaDimensionSummonConfigResponse told)
    {
        All = [.. told.banners.Where(static banner => !string.IsNullOrWhiteSpace(banner.id)).Select(Read)];
        IsFetched = true;
        PrizeBoardGuests.Show(All);
        Changed.Tell("summons");
    }

    static DimensionBannerData Read(GachaDimensionBannerFb banner) =>
        new()
        {
            Id = banner.id,
            Name = string.IsNullOrWhiteSpace(banner.name) ? banner.id : banner.name,
            CharacterType = banner.characterType,
            Enabled = banner.enabled,
            EndUtc = banner.endUtc,
            CostType = banner.costType,
            Costs = banner.costs,
            Pool =
            [
                .. banner
                    .pool.Where(static prize => prize.itemId.Length > 0)
                    .Select(static prize => new DimensionPoolItem(
                        prize.itemId,
                        prize.weight,
                        prize.amount,
                        prize.grade
                    )),
            ],
            SpecialPoolIndex = banner.specialPoolIndex,
            SpecialProbabilities = banner.specialProbabilities,
        };
}
