using System.Numerics;
using Engine;

/// <summary>
/// Lays curses or gains on the hero: each number key one of the first nine, and C all in turn, from the tenth on. P
/// lifts all curses. B beats the nearest foe, V breaks the nearest thing, J hits the hero, G heals him, and after X the
/// next hit kills him.
/// </summary>
public sealed class KarmaGallery : Tryout
{
    const int NumberKeys = 9;

    public required KarmaCardEffect[] effects;
    public required Text effectName;

    int _next = NumberKeys;

    protected override void Created()
    {
        On("next one", Key.C, () => Lay(effects[_next++ % effects.Length]));
        On("beat", Key.B, () =>
            Hit(Nearest(GameManager.Instance.CurrentRoom?.SpawnedEnemies.Where(foe => !foe.IsDie))?.HealthSystem, 9999)
        );
        On("break", Key.V, Break);
        On("hurt", Key.J, () => Hit(GameManager.Instance.ActivePlayer?.HealthSystem, 20));
        On("heal", Key.G, () => GameManager.Instance.ActivePlayer?.HealthSystem.Heal(20));
        On("last hit", Key.X, () =>
        {
            if (GameManager.Instance.ActivePlayer is { } hero)
                new KarmaNegativeHitChanceInstantDeathEffect
                {
                    sign = Game.Of<Content>().Find<Picture>("icons/skull"),
                    instantDeathChance = 1,
                }.Apply(hero);
        });
        for (int i = 0; i < NumberKeys; i++)
        {
            KarmaCardEffect effect = effects[i];
            On(effect.Name, Key.Digit1 + i, () => Lay(effect));
        }
        On("no curses", Key.P, () =>
        {
            if (GameManager.Instance.ActivePlayer is { } hero)
                KarmaManager.Instance.PurifyAllAcquiredNegativeKarma(hero);
        });
    }

    void Lay(KarmaCardEffect effect)
    {
        if (GameManager.Instance.ActivePlayer is not { } hero)
            return;
        effectName.Value = effect.Name;
        KarmaManager.Instance.ApplyFixedLoadoutEffect(effect, hero);
    }

    static void Hit(HealthSystem? struck, int damage)
    {
        // Some foes evade the first hit.
        for (int hit = 0; hit < 2 && struck is { CurrentHp: > 0 }; hit++)
            struck.TakeDamage(new() { DamageAmount = damage });
    }

    void Break()
    {
        var things = new List<GridFeature>();
        GameManager.Instance.CurrentRoom?.Object.GetAllInChildren(things);
        Nearest(things.Where(thing => thing.IsBreakable))?.BreakObstacle();
    }

    static T? Nearest<T>(IEnumerable<T>? all)
        where T : Component =>
        GameManager.Instance.ActivePlayer is { } hero
            ? all?.MinBy(one => Vector2.DistanceSquared(one.Object.Position, hero.Object.Position))
            : null;
}
