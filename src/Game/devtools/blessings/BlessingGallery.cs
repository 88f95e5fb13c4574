using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Tries out blessings: any of them at any grade, on a foe that stands still and suffers whatever is done to it. N and P change
/// the blessing, U its grade, B keeps it beside the next ones. X strikes until it is pressed again.
/// </summary>
public sealed class BlessingGallery : Tryout
{
    const int Size = 9;
    const float SecondsToReturn = 0.8f;

    /// <summary>In this order, so that a demo finds them. Those that aren't named come after these.</summary>
    public Bless[] blessings = [];
    public required Template hero, target;

    /// <summary>Those who come to fight.</summary>
    public Template[] foes = [];
    /// <summary>To the left of the hero, when they are asked for.</summary>
    public Template? slime, lava;
    public required CameraController camera;
    public required RoomLook look;
    public required Text title;

    RoomController? _room;
    Player? _hero;
    Ref<Enemy> _target;
    BlessInstance? _tried;
    int _index, _grade, _nextFoe;
    bool _strikes, _isWide, _isCritical;

    protected override void Created()
    {
        look.Lay(Size, Size);
        camera.Stage = look.Stage;
        blessings = [.. blessings.Concat(Game.Of<Content>().All<Bless>().OrderBy(blessing => blessing.itemID)).Distinct()];
        On("next blessing", Key.N, () => Try(_index + 1, _grade));
        On("previous blessing", Key.P, () => Try(_index - 1, _grade));
        On("next grade", Key.U, () => Try(_index, (_grade + 1) % (BlessInstance.HighestGrade + 1)));
        On("strike", Key.X, () => _strikes = !_strikes);
        On("strike all around too", Key.J, () => _isWide = !_isWide);
        On("details", Key.I, () => { if (_tried is { } blessing) PopupCanvasManager.Instance?.ShowBlessInfoPopup(blessing, default); });
        On("keep blessing", Key.B, Keep);
        On("drop kept blessings", Key.V, DropKept);
        On("bring foes", Key.F, BringFoes);
        On("line up foes that stand still", Key.Z, LineUp);
        On("hit critically, or no more", Key.O, HitCritically);
        On("fell foes", Key.K, () => _room?.KillAllEnemies());
        On("take a hit", Key.H, () => _hero?.HealthSystem?.TakeDamage(new() { DamageAmount = 10, Attacker = _target.Now?.Object }));
        On("gain a shield", Key.G, () => _hero?.HealthSystem?.AddShield(20));
        On("gain karma", Key.C, GainKarma);
        On("wound or heal", Key.L, WoundOrHeal);
        On("gain gold", Key.M, () => ItemManager.Instance?.AddGold(30));
        On("burn whoever stands to the right", Key.E, () => (GridRepository.Instance?.GetGridAt(Size / 2 + 1, Size / 2)?.GridEntity as Enemy)?.ConditionHandler?.AddEffect(StatusType.Burn, BlessInstance.HighestGrade, _hero, this));
        On("block more", Key.Q, () => _hero?.AttributeSystem?.AddModifier(StatType.DefenceRate, new(1, ModifierType.Const, this, StatModifierLayer.Run)));
        On("lay slime", Key.T, () => Lay(slime));
        On("lay lava", Key.Y, () => Lay(lava));
        On("enter the room", Key.R, () => { if (_room?.roomData is { } room) EventManager.Instance?.OnRoomEnter?.Invoke(room); });
    }

    protected override void Started()
    {
        if (GameManager.Instance is not { } game || GridRepository.Instance?.GetGridAt(Size / 2, Size / 2) is not { } middle) return;
        game.CurrentRoom = _room = Object.Add<RoomController>();
        _room.roomData = new Room(default, RoomType.CombatNoSecret, Size, 0, 0);
        // Where something may grow.
        for (int x = 0; x < Size; x++)
            for (int y = 0; y < Size; y++) _room.RegisterGridTile(GridRepository.Instance.GetGridAt(x, y)?.GridTile);
        game.SetRoomPhase(GameManager.RoomPhase.Active);
        _hero = hero.Copy(Object).Get<Player>() ?? throw new InvalidOperationException($"{hero} is no hero.");
        GameManager.AllPlayers.Add(_hero);
        _hero.PlayerInitializeFromRuntime(middle, preserveCombatVitals: false);
        // Nothing kills it, so that a fight can be watched for as long as one likes.
        if (_hero.HealthSystem is { } health) health.OnFatalDamage += _ =>
        {
            // A charm shall show what it does.
            if (_hero.currentPlayerBlesses?.HasBless(ItemIDType.ShamanCharm) != true) health.RestoreFullHealth();
            return true;
        };
        EventManager.Instance?.OnPlayerSpawned?.Invoke(_hero);
        camera.PrepareFollowTargetImmediate(_hero.Object);
        Run(Co_KeepTarget());
        Try(0, 0);
    }

    protected override void Update()
    {
        if (!_strikes || _hero is not { } hero || !hero.IsActionEnable() || _target.Now is not { IsDie: false }) return;
        hero.Direction = Direction.Right;
        hero.PerformAttackAction(hero.normalAttack);
        if (_isWide) hero.AttackSystem?.GenerateAttack(hero.chargeAttack, hero);
    }

    void Try(int index, int grade)
    {
        if (_hero?.currentPlayerBlesses is not { } owned) return;
        if (_tried is { } before) owned.RemoveBlessing(before.InstanceID);
        // Each is tried from the same place, wherever the last one has led.
        if (_hero.ThisGrid is { } cell && (cell.x, cell.y) != (Size / 2, Size / 2)) _hero.TeleportToGrid(GridRepository.Instance?.GetGridAt(Size / 2, Size / 2));
        (_index, _grade) = ((index + blessings.Length) % blessings.Length, grade);
        _tried = new(blessings[_index], -1);
        _tried.SetBaseGrade(grade);
        owned.AddBlessing(_tried);
        owned.ReapplyAllBuffs();
        title.Value = $"{Game.Of<Texts>().Get(blessings[_index].localizedName.Name)} +{grade}";
    }

    void Keep()
    {
        _tried = null;
        Try(_index + 1, _grade);
    }

    void DropKept()
    {
        if (_hero?.currentPlayerBlesses is not { } owned) return;
        foreach (string id in owned.MyArtifacts.Keys.ToArray())
            if (id != _tried?.InstanceID) owned.RemoveBlessing(id);
    }

    static void Lay(Template? trap)
    {
        if (trap is null) return;
        foreach (Vector2Int place in (ReadOnlySpan<Vector2Int>)[new(3, 4), new(3, 5), new(3, 3), new(2, 4)])
            Pool.Get(trap, new(place.x, place.y)).Get<Trap>()?.Initialize(GridRepository.Instance?.GetGridAt(place.x, place.y));
    }

    void WoundOrHeal()
    {
        const float Wounded = 0.25f;
        if (_hero?.HealthSystem is not { } health) return;
        if (health.HealthRatio > Wounded) health.SetCurrentHealth(health.MaxHp * Wounded, health.CurrentShield);
        else health.RestoreFullHealth();
    }

    static void GainKarma()
    {
        if (SaveLoadDataManager.Instance is { } save) save.Runtime.karmaLevelPoints++;
        KarmaManager.Instance?.NotifyKarmaChanged();
    }

    void BringFoes()
    {
        foreach (Vector2Int corner in (ReadOnlySpan<Vector2Int>)[new(1, 1), new(7, 7), new(1, 7), new(7, 1), new(4, 8), new(4, 0), new(0, 4), new(8, 4)])
            if (foes.Length > 0) Bring(foes[_nextFoe++ % foes.Length], GridRepository.Instance?.GetGridAt(corner.x, corner.y));
    }

    void LineUp()
    {
        foreach (Vector2Int place in (ReadOnlySpan<Vector2Int>)[new(7, 4), new(5, 5), new(5, 3), new(6, 6)]) Bring(target, GridRepository.Instance?.GetGridAt(place.x, place.y));
    }

    void HitCritically()
    {
        const float Always = 100;
        if (_hero?.AttributeSystem is not { } stats) return;
        _isCritical = !_isCritical;
        if (_isCritical) stats.AddModifier(StatType.CriticalRate, new(Always, ModifierType.Const, this, StatModifierLayer.Run));
        else stats.RemoveModifiersFromSourceForStat(this, StatType.CriticalRate);
        stats.ForceRecalculate();
    }

    /// <summary>To the right of the middle there is always somebody to strike.</summary>
    IEnumerator Co_KeepTarget()
    {
        while (true)
        {
            if (_target.Now is not { IsDie: false })
            {
                yield return Wait.Seconds(SecondsToReturn);
                _target = Bring(target, GridRepository.Instance?.GetGridAt(Size / 2 + 1, Size / 2));
            }
            yield return null;
        }
    }

    Enemy? Bring(Template kind, Grid? cell)
    {
        if (cell is not { IsWalkable: true } || cell.HasMainObject() || Pool.Get(kind, new(cell.x, cell.y)).Get<Enemy>() is not { } enemy) return null;
        if (!enemy.Initialize(cell))
        {
            Pool.Return(enemy.Object);
            return null;
        }
        _room?.RegisterSpawnedEnemy(enemy, countTowardsClear: true);
        return enemy;
    }
}
