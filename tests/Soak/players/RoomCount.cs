using static FirstHoursFigures;

/// <summary>Counts for the figures of a floor what a new player meets, earns and loses in one room.</summary>
sealed class RoomCount
{
    /// <summary>Of a warning, an ordinary hand has so long to go, once its player has seen the red.</summary>
    const double SecondsToGo = 0.35;

    readonly GameDriver _driver;
    readonly Player _hero;
    readonly Visitor _visitor;
    readonly FloorFigures _floor;
    readonly WayFigures _way = new();
    readonly double _start;
    readonly int _laid,
        _bought,
        _cards;
    int _health,
        _purse,
        _offered;

    /// <summary>When he last had a free cell beside him.</summary>
    double _free;

    /// <summary>Begins when he enters the room.</summary>
    public RoomCount(GameDriver driver, RoomController room, Player hero, Visitor visitor, FloorFigures floor)
    {
        _driver = driver;
        _hero = hero;
        _visitor = visitor;
        _floor = floor;
        _start = driver.Game.Clock.RealTime;
        _laid = visitor.Laid;
        _bought = visitor.Bought;
        _cards = _offered = CardsOffered;
        _health = hero.CurrentHp;
        _purse = Gold;
        _way.Shops = room.Object.GetInChildren<Npc_Zeriz>() is null ? 0 : 1;
        hero.AttackSystem.onNormalAttackHit += CountBlow;
        hero.HealthSystem.OnDamaged += CountHit;
        CountContent(room);
    }

    /// <summary>Called after each step of the game.</summary>
    public void Look()
    {
        _way.Earned += Math.Max(0, Gold - _purse);
        _way.Spent += Math.Max(0, _purse - Gold);
        _purse = Gold;
        // When the result is shown, the run has already forgotten its offers.
        _offered = Math.Max(_offered, CardsOffered);
        _floor.Lost += Math.Clamp((_health - _hero.CurrentHp) / (double)Math.Max(1, _hero.MaxHp), 0, 1);
        _health = _hero.CurrentHp;
        if (HasWay)
            _free = _driver.Game.Clock.Time;
    }

    /// <returns>What he has earned and spent here. The floor has it already.</returns>
    public WayFigures End()
    {
        _hero.AttackSystem.onNormalAttackHit -= CountBlow;
        _hero.HealthSystem.OnDamaged -= CountHit;
        _floor.Cards += _offered - _cards;
        _way.Seconds = _driver.Game.Clock.RealTime - _start;
        _way.Laid = _visitor.Laid - _laid;
        _way.Bought = _visitor.Bought - _bought;
        _floor.Add(_way);
        return _way;
    }

    void CountBlow(IDamageable? victim, DamageInfo hit)
    {
        _floor.Blows++;
        _floor.Damage += hit.DamageAmount;
    }

    void CountHit(DamageInfo hit)
    {
        if (hit.Attacker?.Get<Enemy>() is null || !WarningWatch.NeedsWarning(hit))
            return;
        _floor.Hits++;
        if (_driver.Game.Clock.Time > _free + SecondsToGo)
            _floor.ShutIn++;
    }

    /// <summary>Counts what the room contains, and how strong the hero is when he enters it.</summary>
    void CountContent(RoomController room)
    {
        if (room.roomData.IsBesideFloors)
        {
            _floor.SideRooms++;
            return;
        }
        _floor.Entered++;
        _floor.Attack += _hero.AttributeSystem.GetCalculateStat(StatType.Attack);
        _floor.MaxHealth += _hero.MaxHp;
        _floor.Health += _hero.HealthSystem.HealthRatio;
        _floor.Foes += room.SpawnedEnemies.Count;
        _floor.Kinds += room.SpawnedEnemies.Select(foe => foe.enemyType).Distinct().Count();
        if (room.Object.GetInChildren<BlessingAltarController>(alsoInactive: true) is not null)
            _floor.Altars++;
        if (room.Object.GetInChildren<Chest>(alsoInactive: true) is not null)
            _floor.Chests++;
    }

    /// <summary>Whether he walks, or could go to a cell beside him.</summary>
    bool HasWay
    {
        get
        {
            if (_hero.ThisGrid is not { } cell)
                return true;
            for (Direction side = Direction.Up; side <= Direction.Right; side++)
                if (GridRepository.Instance.GetGridInDirection(cell, side) is { IsFree: true })
                    return true;
            return false;
        }
    }

    int Gold => _driver.Find<ItemManager>().Gold;
    int CardsOffered => _driver.Find<SaveLoadDataManager>().ActiveRun.karmaOfferSnapshots.Count;
}
