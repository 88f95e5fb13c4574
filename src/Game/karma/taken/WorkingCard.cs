using Audio.SFX;
using Engine;

/// <summary>
/// A gain or a curse while it works on a hero. Whatever the card begins through these methods ends together with it.
/// </summary>
/// <param name="isNew">False when the run had the card already, and only its hero was made anew.</param>
public sealed class WorkingCard(KarmaCardEffect record, Player hero, bool isNew)
{
    readonly List<Action> _endings = [];
    readonly Ref<Player> _life = hero;
    bool _hasEnded;
    double _nextSign;

    public KarmaCardEffect Record { get; } = record;
    public Player Hero { get; } = hero;
    public bool IsNew { get; } = isNew;

    /// <summary>The taken card whose curse this is; null for a gain.</summary>
    public KarmaCardSaveData? CurseOf { get; init; }

    Picture? Sign => (Record as KarmaNegativeEffect)?.sign;

    /// <summary>What a card listens to may outlive its hero.</summary>
    bool IsOver => _hasEnded || _life.Now is null;

    public void Listen(Action begin, Action end)
    {
        begin();
        AtEnd(end);
    }

    /// <summary>For all that none of the other methods takes back by itself.</summary>
    public void AtEnd(Action end) => _endings.Add(end);

    /// <summary>Sets the card's bonus to a stat of the hero, in place of its previous one. 0 removes it.</summary>
    public void SetStat(StatType stat, ModifierType type, float value, StatModifierLayer layer = StatModifierLayer.Run)
    {
        if (!IsOver)
            Hero.AttributeSystem.ReplaceModifier(stat, new(value, type, this, layer));
    }

    /// <inheritdoc cref="AttributeSystem.Tune"/>
    public void TuneHero(Action<HeroTuning> change)
    {
        if (!IsOver)
            Hero.AttributeSystem.Tune(this, change);
    }

    /// <inheritdoc cref="KarmaRuntimeModifiers.Tune"/>
    public void TuneRun(Action<RunTuning> change)
    {
        if (!IsOver)
            KarmaRuntimeModifiers.Tune(this, change);
    }

    /// <summary>Fractions: 0.1 for a tenth more. They add up with those of other cards.</summary>
    public void ChangeEnemies(float attack = 0, float health = 0, float attackSpeed = 0, float moveSpeed = 0) =>
        KarmaManager.Instance.Enemies.Set(this, new(attack, health, attackSpeed, moveSpeed));

    /// <summary>Shows that the curse has struck that hero or enemy.</summary>
    public void ShowOn(Character struck)
    {
        CurseSign.Show(Sign, struck);
        Sfx.PlayAt(SfxId.UI_KarmaSmoke, struck.Object.Position);
    }

    /// <summary>Shows that the curse has laid that trap.</summary>
    public void ShowOn(Trap laid)
    {
        CurseSign.Show(Sign, laid.Object);
        Sfx.PlayAt(SfxId.UI_KarmaSmoke, laid.Object.Position);
    }

    /// <summary>For a curse that would otherwise show its sign many times a second.</summary>
    public void ShowNowAndThen(Character struck)
    {
        const float SecondsBetween = 1.5f;
        if (!struck.Clock.IsOver(_nextSign))
            return;
        _nextSign = struck.Clock.Time + SecondsBetween;
        ShowOn(struck);
    }

    /// <summary>Only <see cref="TakenCards"/> calls it.</summary>
    internal void End()
    {
        _hasEnded = true;
        KarmaRuntimeModifiers.Release(this);
        KarmaManager.Instance.Enemies.Remove(this);
        foreach (Action end in _endings)
            end();
        Hero.AttributeSystem.RemoveAllModifiersFromSource(this);
    }
}
