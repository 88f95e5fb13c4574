using Engine;

/// <summary>The lasting curses of a hero, each kept under the effect that has brought it.</summary>
public sealed class KarmaNegativeRuntimeState : Component
{
    readonly Dictionary<object, KarmaNegativeFlag> _flags = new(ReferenceEqualityComparer.Instance);
    readonly Dictionary<object, (float Chance, Template Trap)> _slime = new(ReferenceEqualityComparer.Instance);
    Picture? _lastHiding;

    /// <summary>
    /// The picture that is shown instead of hidden blessings; null when no curse has one. Blessings that were hidden
    /// keep it when the curse has ended.
    /// </summary>
    public Picture? HiddenBlessingSprite
    {
        get
        {
            foreach (object source in _flags.Keys)
                if (
                    source is WorkingCard
                    {
                        Record: KarmaNegativeHideBlessingEffect { HiddenBlessingSprite: { } picture }
                    }
                )
                    return picture;
            return Has(KarmaNegativeFlag.HideUnplacedBlessings) ? null : _lastHiding;
        }
    }

    /// <summary>From 0 to 1: the sum of all cards that leave slime.</summary>
    public float SlimeSpawnChance
    {
        get
        {
            float sum = 0;
            foreach ((float chance, _) in _slime.Values)
                sum += chance;
            return Math.Clamp(sum, 0, 1);
        }
    }

    public static KarmaNegativeRuntimeState For(Player player) =>
        player.Object.Get<KarmaNegativeRuntimeState>() ?? player.Object.Add(new KarmaNegativeRuntimeState());

    public static new bool IsActive(Player? player, KarmaNegativeFlag flag) =>
        player?.Object.Get<KarmaNegativeRuntimeState>()?.Has(flag) == true;

    /// <summary>Called when something would heal the hero. A curse that forbids it shows itself.</summary>
    public static bool TryBlockHealing(Player? player)
    {
        if (
            player?.Object.Get<KarmaNegativeRuntimeState>() is not { } curses
            || !curses.Has(KarmaNegativeFlag.BlockHealing)
        )
            return false;
        foreach ((object source, KarmaNegativeFlag flag) in curses._flags)
            if (flag == KarmaNegativeFlag.BlockHealing)
                (source as WorkingCard)?.ShowNowAndThen(player);
        return true;
    }

    /// <summary>Each source has one flag.</summary>
    public void Add(object source, KarmaNegativeFlag flag) => _flags[source] = flag;

    public void Remove(object source)
    {
        if (source is WorkingCard { Record: KarmaNegativeHideBlessingEffect })
            _lastHiding = HiddenBlessingSprite ?? _lastHiding;
        _flags.Remove(source);
    }

    public bool Has(KarmaNegativeFlag flag) => _flags.ContainsValue(flag);

    /// <summary>
    /// With that chance, each step of the hero leaves a trap behind. The chances of several sources add up.
    /// </summary>
    /// <param name="source">A curse shows its sign where it strikes. Others needn't be curses.</param>
    public void AddSlime(object source, float chance, Template trap)
    {
        if (_slime.Count == 0)
            KarmaManager.Instance.OnPlayerAboutToMove += Leave;
        _slime[source] = (chance, trap);
    }

    public void RemoveSlime(object source)
    {
        if (_slime.Remove(source) && _slime.Count == 0)
            StopLeavingTraps();
    }

    protected override void Destroyed() => StopLeavingTraps();

    void StopLeavingTraps() => KarmaManager.Instance.OnPlayerAboutToMove -= Leave;

    void Leave(Grid from, Grid to)
    {
        if (
            GameManager.Instance.ActivePlayer is not { } hero
            || hero.Object != Object
            || from.HasCovers
            || Game.Of<IChance>().Part() >= SlimeSpawnChance
        )
            return;
        (object source, (_, Template trap)) = _slime.First();
        if (CursedTraps.Lay(trap, from, GameManager.Instance.CurrentRoom) is not null)
            (source as WorkingCard)?.ShowOn(hero);
    }
}

public enum KarmaNegativeFlag
{
    BlockHealing = 0,
    HideUnplacedBlessings = 1,

    /// <summary>Nothing asks for it: <see cref="KarmaNegativeEffect.ForcesElites"/> makes the elites.</summary>
    AllEnemiesElite = 2,
}
