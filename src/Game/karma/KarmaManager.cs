using Engine;
using OutGame.Auth;

/// <summary>
/// The door to all that is about karma, in a run and in the account. The rules lie in the classes that it holds, such
/// as <see cref="KarmaGauge"/> and <see cref="TakenCards"/>.
/// </summary>
public partial class KarmaManager : Singleton<KarmaManager>, IForgetsAccount
{
    /// <summary>The most points that the gauge holds where the next level needs none.</summary>
    public float maxKarmaPoints = 1000;

    public KarmaCardCatalog cardCatalog = null!; // Set when it is created.
    public KarmaGradeTable? gradeTable;
    public KarmaLevelSettings? levelSettings;

    public event Action<GridFeature>? OnDestructibleBroken;
    public event Action? OnPermanentKarmaChanged;

    /// <summary>The karma level of the run.</summary>
    public event Action<int>? OnKarmaChanged;

    /// <summary>A curse came nearer to its end, or ended.</summary>
    public event Action? OnNegativeProgressChanged;

    public KarmaGauge Gauge => field ??= new(this);
    public TakenCards Cards => field ??= new(this);
    public EnemyKarma Enemies { get; } = new();
    public CardChance Chance => field ??= new(this);
    public KarmaOffers Offers => field ??= new(this);
    public KarmaChoices Choices => field ??= new(this);
    public CardBlessings Blessings => field ??= new(this);

    /// <summary>The karma level of the run, a whole number.</summary>
    public float CurrentKarmaPoints => Gauge.Level;

    /// <summary>How full the gauge looks, from 0 to 1.</summary>
    public float CurrentFractionalPoints => Gauge.Fraction;

    /// <summary>Finds cards also by the names of earlier versions.</summary>
    public KarmaCardEffect? GetEffectById(string? id) => cardCatalog.FindById(id);

    public void AddKarmaProgress(float amount, bool save, bool emitEvent) => Gauge.Add(amount, save, emitEvent);

    public void AddKarmaShopPointsDirect(int amount, bool save, bool emitEvent) =>
        Gauge.AddLevels(amount, save, emitEvent);

    public void ClearDeferredKarmaCardChoiceQueueForHubEntry() => Choices.Forget();

    public void NotifyEnemyKilled()
    {
        const float ForOne = 3;
        AddKarmaProgress(ForOne, save: true, emitEvent: true);
    }

    public void NotifyChestOpened() => Earn();

    public void NotifyDestructibleBroken(GridFeature feature)
    {
        Earn();
        if (!IsTaught)
            OnDestructibleBroken?.Invoke(feature);
    }

    public void NotifyKarmaChanged() => OnKarmaChanged?.Invoke((int)CurrentKarmaPoints);

    public void NotifyPermanentKarmaChanged() => OnPermanentKarmaChanged?.Invoke();

    public void NotifyNegativeProgressChanged() => OnNegativeProgressChanged?.Invoke();

    void IForgetsAccount.ForgetAccount() => ClearAccountScopedCache();

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        Content content = Game.Of<Content>();
        cardCatalog = KarmaCardCatalog.Of(content);
        gradeTable = content.All<KarmaGradeTable>().FirstOrDefault();
        shopCatalog = content.All<KarmaShopCatalog>().First();
    }

    /// <summary>Whether this is the tutorial, where only fallen enemies bring karma.</summary>
    static bool IsTaught => SaveLoadDataManager.Instance.CurrentStage == StageType.Tutorial;

    void Earn()
    {
        if (!IsTaught)
            AddKarmaProgress(1, save: true, emitEvent: true);
    }
}
