using Engine;

/// <summary>The karma of a run, and what it has left for good.</summary>
public partial class KarmaManager : Singleton<KarmaManager>
{
    public event Action<GridFeature>? OnDestructibleBroken;
    public event Action? OnPermanentKarmaChanged;

    /// <summary>The karma level of the run.</summary>
    public event Action<int>? OnKarmaChanged;

    /// <summary>The karma level of the run, a whole number.</summary>
    public float CurrentKarmaPoints => SaveLoadDataManager.Instance?.Runtime.karmaLevelPoints ?? 0;

    /// <summary>For whatever heroes throw.</summary>
    public float PlayerProjectileSpeedMultiplier { get; set; } = 1;

    public void NotifyDestructibleBroken(GridFeature feature) => OnDestructibleBroken?.Invoke(feature);
    public void NotifyKarmaChanged() => OnKarmaChanged?.Invoke((int)CurrentKarmaPoints);
    public void NotifyPermanentKarmaChanged() => OnPermanentKarmaChanged?.Invoke();

    /// <summary>Counts towards the karma of the run.</summary>
    public void NotifyEnemyKilled() { }

    /// <summary>Some cards make all enemies of a floor elites.</summary>
    public bool ShouldForceEliteSpawn(int targetFloor) => false;

    /// <summary>What a card has brought over the hero for some floors comes nearer to its end.</summary>
    public void AdvanceNegativeKarmaFloor(int fromFloor, int toFloor) { }

    public void ApplyPermanentUpgradesTo(AttributeSystem stats) { }
}
