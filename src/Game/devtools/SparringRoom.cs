using System.Collections;
using Engine;

/// <summary>
/// A room to try things out in: in its middle a hero who can't die, and to his right a foe that neither moves nor
/// fights back. After X the hero strikes until it is pressed again.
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
    public RoomController Room { get; private set; } = null!;
    public Player Hero { get; private set; } = null!;

    protected override void Created()
    {
        look.Lay(Size, Size);
        camera.Stage = look.Stage;
    }

    protected override void Started()
    {
        GameManager game = GameManager.Instance;
        game.CurrentRoom = Room = Object.Add<RoomController>();
        Room.roomData = new Room(default, RoomType.CombatNoSecret, Size, index: 0, floorNum: 0);
        // Some blessings let things grow on the cells that the room knows. PlainFloor has laid all of them.
        for (int x = 0; x < Size; x++)
        for (int y = 0; y < Size; y++)
            Room.RegisterGridTile(GridRepository.Instance.GetGridAt(x, y)!.GridTile);
        game.SetRoomPhase(GameManager.RoomPhase.Active);
        Hero = GalleryHeroes.Bring(hero, Object, FromMiddle(0, 0));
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

    /// <summary>The cell that lies so far to the right of the middle, and so far above it.</summary>
    protected static Grid FromMiddle(int right, int up) =>
        GridRepository.Instance.GetGridAt(Size / 2 + right, Size / 2 + up)!; // Laid by PlainFloor.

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
        if (foes.Length == 0)
            return;
        foreach (
            (int right, int up) in (ReadOnlySpan<(int, int)>)
                [(-3, -3), (3, 3), (-3, 3), (3, -3), (0, 4), (0, -4), (-4, 0), (4, 0)]
        )
            Bring(foes[_nextFoe++ % foes.Length], FromMiddle(right, up));
    }

    void LineUp()
    {
        foreach ((int right, int up) in (ReadOnlySpan<(int, int)>)[(3, 0), (1, 1), (1, -1), (2, 2)])
            Bring(target, FromMiddle(right, up));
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
                _target = Bring(target, FromMiddle(1, 0));
            }
            yield return null;
        }
    }

    static Enemy? Bring(Template kind, Grid cell) => GalleryFoes.Bring(kind, cell, countsTowardsClear: true);
}
