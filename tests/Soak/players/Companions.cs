/*
 * Disturbs a running trial with companions and records each broken rule in Wrong. The other trial
 * calls Step as often as it likes, but a round happens only when _next is due: it checks the
 * enemies and pooled objects, changes the blessings, hits a foe and sometimes kills the hero, whom
 * the following round raises. Rest belongs at the end of a stage, and Report tells the totals.
 * Apart from Step, each new room gets an altar through an event.
 */
using Engine;

/// <summary>
/// Gives the hero of another trial all blessings that summon companions, takes some away, and lets him die and rise
/// again. Checks whom the companions fight, how many there are, and whether any stay behind.
/// </summary>
sealed class Companions
{
    const double SecondsBetweenChanges = 0.4,
        SecondsToRest = 6,
        SecondsToRise = 0.1;

    /// <summary>
    /// How many of each kind may be in play at once. They last for some seconds, so those of several grades overlap.
    /// </summary>
    static readonly IReadOnlyDictionary<string, int> _most = new Dictionary<string, int>
    {
        ["snowy-mountain"] = 1,
        ["mechanical-arm"] = 1,
        ["shark-mark"] = 1,
        ["sun-cloak"] = 1,
        ["hoarfrost"] = 16,
        ["wind-cloak"] = 30,
        ["star-cloud"] = 60,
        ["faith-range"] = 9,
        ["erosion-mark"] = 60,
    };

    readonly GameDriver _driver;
    readonly Random _chance;
    readonly Bless[] _known;
    readonly AttackData _deadly = new() { damageRate = 1000, isNormalAttack = true };
    /// <summary>
    /// Refilled by Look, which has to run before each reading.
    /// </summary>
    readonly List<Enemy> _enemies = [];
    double _next;
    bool _isDead;
    int _won,
        _lost,
        _deaths,
        _disciples;

    public Companions(GameDriver driver, Random chance)
    {
        _driver = driver;
        _chance = chance;
        // The file system promises no order, and the draws in WinAndLose go through this list, so
        // sorting keeps a seed repeatable.
        _known =
        [
            .. Directory
                .GetFiles(Path.Combine(ContentFolder.Find(), "blessings", "companions"), "*.json")
                .Order(StringComparer.Ordinal)
                .Select(file => driver.Content.Get<Bless>(Path.GetFileNameWithoutExtension(file))),
        ];
        // Some blessings need an altar as soon as a room begins.
        driver.Find<EventManager>().OnRoomEnter += _ => RaiseAltar();
    }

    /// <summary>
    /// A fault that lasts is added again in each round, so the count says nothing about how many
    /// different ones there were.
    /// </summary>
    public List<string> Wrong { get; } = [];

    public void Step()
    {
        if (
            GameManager.Instance is not { onTransition: false, ActivePlayer: { } hero, CurrentRoom: { } room }
            || _driver.Game.Clock.RealTime < _next
        )
            return;
        // Set before anything else, because Die replaces it with a shorter wait: in a round at
        // 10.0 seconds it becomes 10.4, and after a death 10.1.
        _next = _driver.Game.Clock.RealTime + SecondsBetweenChanges;
        if (_isDead)
        {
            Rise(hero);
            return;
        }
        // Comes before the changes, so that it sees what the last ones have led to after some time
        // of play.
        Check(room);
        WinAndLose(hero.currentPlayerBlesses);
        hero.thisController.AddChargeProgress(0.4f);
        if (room.SpawnedEnemies.FirstOrDefault(enemy => enemy is { IsDie: false, IsDisciple: false }) is { } foe)
            hero.AttackSystem.OnTargetHit(foe.HealthSystem, _deadly, default, default);
        if (_chance.Next(12) == 0 && !hero.IsDie)
            Die(hero);
    }

    /// <summary>Takes all blessings away at the end of a stage. No companion may stay.</summary>
    public void Rest()
    {
        if (GameManager.Instance.ActivePlayer is not { } hero)
            return;
        // He has to live again before the blessings go and the wait begins. After that wait a
        // single companion is too many, whatever _most allows.
        if (_isDead)
            Rise(hero);
        hero.currentPlayerBlesses.ClearAllArtifacts(clearDictionary: true);
        _driver.Run((float)SecondsToRest);
        foreach ((Template template, int inPlay) in _driver.Game.Pool.Templates)
            if (inPlay > 0 && _most.ContainsKey(template.Name))
                Wrong.Add($"{inPlay} {template.Name} stayed behind");
        Look();
        foreach (Enemy enemy in _enemies)
            if (enemy is { IsDisciple: true, IsDie: false })
                Wrong.Add($"{enemy} stayed behind");
    }

    public void Report() =>
        Trials.Tell(
            new
            {
                blessings = _known.Length,
                won = _won,
                lost = _lost,
                deaths = _deaths,
                disciplesSeen = _disciples,
                wrong = Wrong.Count,
            }
        );

    void WinAndLose(PlayerBlesses owned)
    {
        // Each missing blessing comes with a chance of three in four, so of eight missing ones
        // about six are won in a round.
        foreach (Bless record in _known)
            if (!owned.HasBless(record.itemID) && _chance.Next(4) != 0)
            {
                WonBlessing.Give(owned, record, _chance);
                _won++;
            }
        // In one of three rounds he loses one of all he owns, which may also be one that the other
        // trial gave him. With none, ElementAt would throw.
        if (_chance.Next(3) > 0 || owned.MyArtifacts.Count == 0)
            return;
        owned.RemoveBlessing(owned.MyArtifacts.Keys.ElementAt(_chance.Next(owned.MyArtifacts.Count)));
        _lost++;
    }

    void Die(Player hero)
    {
        _isDead = true;
        hero.ResurrectionAvailable = true;
        hero.HealthSystem.SetCheatImmortal(false);
        hero.HealthSystem.ForceKill();
        // He rises before the game asks whether he wants to.
        _next = _driver.Game.Clock.RealTime + SecondsToRise;
        _deaths++;
    }

    void Rise(Player hero)
    {
        // The game has asked already, because this step came late.
        if (PopupCanvasManager.Instance.IsRevivalOffered)
            Popups.Get<ResurrectPopupUI>().Close();
        hero.Resurrect((int)hero.MaxHp, 1);
        _isDead = false;
    }

    void Check(RoomController room)
    {
        foreach ((Template template, int inPlay) in _driver.Game.Pool.Templates)
            if (_most.TryGetValue(template.Name, out int most) && inPlay > most)
                Wrong.Add($"{inPlay} {template.Name} at once");
        Look();
        foreach (Enemy enemy in _enemies)
        {
            if (enemy is not { IsDie: false, AttackSystem: var attacks, HealthSystem: var health, ThisGrid: not null })
                continue;
            bool isCharmed = enemy.ConditionHandler.HasStatus(StatusType.Charm);
            // Charm and both factions must agree. A charmed enemy attacks for the player and is
            // neutral as a target; any other mix is reported, also a neutral one without charm.
            if (isCharmed != (attacks.Faction == Faction.Player) || isCharmed != (health.Faction == Faction.Neutral))
                Wrong.Add($"{enemy} fights for {attacks.Faction}, charmed {isCharmed}");
            if (!enemy.IsDisciple)
                continue;
            // Counts sightings: a disciple that lives for two seconds is counted about five times.
            _disciples++;
            if (!isCharmed || enemy.IsElite || enemy.CountTowardsClear)
                Wrong.Add($"{enemy} is no good disciple");
            if (!room.SpawnedEnemies.Contains(enemy))
                Wrong.Add($"{enemy} has risen in another room");
        }
    }

    void Look()
    {
        _enemies.Clear();
        _driver.Game.Tree.Root.GetAllInChildren(_enemies);
    }

    /// <summary>Puts an altar into the room, where it doesn't block the way.</summary>
    void RaiseAltar()
    {
        if (
            GameManager.Instance.CurrentRoom is not { IsAlive: true } room
            || room.Object.GetInChildren<Alter>() is not null
        )
            return;
        // The nine numbers are the cell and its neighbours: 0 is (-1, -1), 4 the cell itself and 8
        // (1, 1). All must be free and no doorway, and a missing cell fails too.
        Grid[] open =
        [
            .. room.GetBlessingSpawnGrids()
                .Where(cell =>
                    Enumerable
                        .Range(0, 9)
                        .All(i =>
                            GridRepository.Instance.GetGridAt(cell.x + i % 3 - 1, cell.y + i / 3 - 1)
                                is { IsFree: true, IsDoorway: false }
                        )
                ),
        ];
        if (open.Length == 0 || GameManager.Instance.ActivePlayer?.ThisGrid is not { } start)
            return;
        // Nearest by steps along the axes: from (5, 5), the cell (7, 6) is 3 away and wins over
        // (5, 9) with 4.
        Grid place = open.MinBy(cell => Math.Abs(cell.x - start.x) + Math.Abs(cell.y - start.y));
        SceneObject altar = _driver.Content.Get<Template>("altar").Copy(room.Object);
        altar.Position = new(place.x, place.y);
        altar.Get<Alter>().Initialize(place);
    }
}
