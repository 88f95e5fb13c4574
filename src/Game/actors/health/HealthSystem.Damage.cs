using Engine;

/// <summary>The one way in for all damage.</summary>
public partial class HealthSystem
{
    /// <summary>After every hit on anybody: who was hit, and the hit.</summary>
    public static event Action<HealthSystem, DamageInfo>? OnAnyDamageApplied
    {
        add => AllHits.OfThisGame.Applied += value;
        remove => AllHits.OfThisGame.Applied -= value;
    }

    public event Action<DamageInfo>? OnDamaged, OnBlocked;

    /// <summary>Asked one by one; the first that says true drops the hit.</summary>
    public event Func<DamageInfo, bool>? OnBeforeDamageTaken;

    /// <summary>The shield is read after this, so it can still be raised against this very hit.</summary>
    public event Action<DamageInfo>? OnIncomingDamagePreShield;

    /// <summary>All are asked; one that says true has saved the character.</summary>
    public event Func<DamageInfo, bool>? OnFatalDamage;

    /// <summary>Of the damage that the shield takes, how much it loses. The last answer counts.</summary>
    public event Func<int, int>? OnShieldTakingDamage;

    public DamageInfo LastDamageInfo { get; private set; }

    public virtual void TakeDamage(DamageInfo info) { }

    /// <summary>For effects that block a hit themselves.</summary>
    public void NotifyBlocked(DamageInfo info) => OnBlocked?.Invoke(info);

    // For curses that strike from inside a hit; that hit asks for death at its end.
    public void LoseHealthFromKarmaDuringDamage(int amount) { }
    public void MarkLethalDuringDamage() { }

    /// <summary>Nothing can save it.</summary>
    public void ForceKill() { }

    sealed class AllHits
    {
        public Action<HealthSystem, DamageInfo>? Applied;

        public static AllHits OfThisGame
        {
            get
            {
                if (Game.Find<AllHits>() is { } known) return known;
                var made = new AllHits();
                Game.Current.Add(made);
                return made;
            }
        }
    }
}
