using System.Collections;
using Engine;

/// <summary>
/// A room to try things out in: a hero who can't die, and to his right a foe that neither moves nor fights back. After
/// X the hero strikes until it is pressed again.
/// </summary>
public abstract class SparringRoom : Tryout
{
    protected const int Size = 9;
    const float SecondsToReturn = 0.8f;

    public required Template hero,
        target;

    /// <summary>These come to fight when a key calls them.</summary>
    public Template[] foes = [];
    public required CameraController camera;
    public required RoomLook look;

    Ref<Enemy> _target;
    int _nextFoe;
    bool _strikes,
        _isWide,
        _isCritical;

    // Made in Started, before any key is heard.
    protected RoomController Room { get; private set; } = null!;
    protected Player Hero { get; private set; } = null!;

    protected override void Created()
    {
        look.Lay(Size, Size);
        camera.Stage = look.Stage;
    }

    protected override void Started()
    {
        Grid middle = GridRepository.Instance.GetGridAt(Size / 2, Size / 2)!; // PlainFloor has laid it.
        GameManager game = GameManager.Instance;
        game.CurrentRoom = Room = Object.Add<RoomController>();
        Room.roomData = new Room(default, RoomType.CombatNoSecret, Size, index: 0, floorNum: 0);
        // Some blessings let things grow on the cells that the room knows.
        for (int x = 0; x < Size; x++)
        for (int y = 0; y < Size; y++)
            Room.RegisterGridTile(GridRepository.Instance.GetGridAt(x, y)!.GridTile);
        game.SetRoomPhase(GameManager.RoomPhase.Active);
        Hero = GalleryHeroes.Bring(hero, Object, middle);
        // The hero is saved from each fatal hit, so that a fight can be watched for as long as one likes.
        Hero.HealthSystem.OnFatalDamage += _ =>
        {
            // This blessing saves him itself, which is to be seen here.
            if (!Hero.currentPlayerBlesses.HasBless(ItemIDType.ShamanCharm))
                Hero.HealthSystem.RestoreFullHealth();
            return true;
        };
        EventManager.Instance.OnPlayerSpawned?.Invoke(Hero);
        camera.PrepareFollowTargetImmediate(Hero.Object);
        Run(Co_KeepTarget());
        On("strike", Key.X, () => _strikes = !_strikes);
        On("strike all around too", Key.J, () => _isWide = !_isWide);
        On("bring foes", Key.F, BringFoes);
        On("line up foes that stand still", Key.Z, LineUp);
        On("hit critically, or no more", Key.O, HitCritically);
        On("fell foes", Key.K, Room.KillAllEnemies);
        On("take a hit", Key.H, () =>
            Hero.HealthSystem.TakeDamage(new() { DamageAmount = 10, Attacker = _target.Now?.Object })
        );
        On("gain a shield", Key.G, () => Hero.HealthSystem.AddShield(20));
        On("wound or heal", Key.L, WoundOrHeal);
    }

    protected override void Update()
    {
        if (!_strikes || !Hero.IsActionEnable() || _target.Now is not { IsDie: false })
            return;
        Hero.Direction = Direction.Right;
        Hero.PerformAttackAction(Hero.normalAttack);
        if (_isWide)
            Hero.AttackSystem.GenerateAttack(Hero.chargeAttack, Hero);
    }

    void WoundOrHeal()
    {
        const float Wounded = 0.25f;
        HealthSystem health = Hero.HealthSystem;
        if (health.HealthRatio > Wounded)
            health.SetCurrentHealth(health.MaxHp * Wounded, health.CurrentShield);
        else
            health.RestoreFullHealth();
    }

    void BringFoes()
    {
        foreach (
            Vector2Int corner in (ReadOnlySpan<Vector2Int>)
                [new(1, 1), new(7, 7), new(1, 7), new(7, 1), new(4, 8), new(4, 0), new(0, 4), new(8, 4)]
        )
            if (foes.Length > 0)
                Bring(foes[_nextFoe++ % foes.Length], corner);
    }

    void LineUp()
    {
        foreach (Vector2Int place in (ReadOnlySpan<Vector2Int>)[new(7, 4), new(5, 5), new(5, 3), new(6, 6)])
            Bring(target, place);
    }

    void HitCritically()
    {
        const float Always = 100;
        AttributeSystem stats = Hero.AttributeSystem;
        _isCritical = !_isCritical;
        if (_isCritical)
            stats.AddModifier(StatType.CriticalRate, new(Always, ModifierType.Const, this, StatModifierLayer.Run));
        else
            stats.RemoveModifiersFromSourceForStat(this, StatType.CriticalRate);
        stats.ForceRecalculate();
    }

    /// <summary>Whenever the target has fallen, brings a new one to the right of the middle.</summary>
    IEnumerator Co_KeepTarget()
    {
        while (true)
        {
            if (_target.Now is not { IsDie: false })
            {
                yield return Wait.Seconds(SecondsToReturn);
                _target = Bring(target, new(Size / 2 + 1, Size / 2));
            }
            yield return null;
        }
    }

    static Enemy? Bring(Template kind, Vector2Int place) =>
        GalleryFoes.Bring(kind, GridRepository.Instance.GetGridAt(place.x, place.y), countsTowardsClear: true);
}
