using System.Reflection;
using Engine;

/// <summary>A hero with an empty board.</summary>
public sealed class BoardGame : IDisposable
{
    static readonly Room _room = new(default, RoomType.CombatNoSecret, StageManager.ROOM_SIZE, 0, 0);

    public BoardGame(BingoSize size = BingoSize.Size3x3, IFiles? files = null, int seed = 1)
    {
        Driver = GameDriver.Start("ground", seed, files);
        Save.InitializeFromLocal();
        Hero = Driver.Put<Player>("warrior", 4, 4);
        if (files is null)
            Board.SetBoardSize(size);
        Spawn();
    }

    public GameDriver Driver { get; }
    public Player Hero { get; }
    public PlayerBlesses Owned => Hero.currentPlayerBlesses;
    public BingoManager Board => Driver.Find<BingoManager>();
    public BlessManager Blessings => Driver.Manager<BlessManager>();
    public SaveLoadDataManager Save => Driver.Manager<SaveLoadDataManager>();

    /// <summary>A blessing with conditions of those tags.</summary>
    public static Bless Record(params BlessTag[] tags) => Record(new BlessBuff(), tags);

    public static Bless Record(BlessBuff buff, params BlessTag[] tags)
    {
        buff.possibleConditions = [.. tags.Select(tag => new ConditionData { possibleTag = tag })];
        return new()
        {
            itemID = 1,
            localizedName = null,
            itemIcon = new("icons/sword", default, null, null, null),
            itemCategory = ItemCategory.Blessing,
            buffEffect = buff,
        };
    }

    /// <summary>The hero comes into play, as after a load.</summary>
    public void Spawn() => Driver.Manager<EventManager>().OnPlayerSpawned?.Invoke(Hero);

    /// <summary>Tells the blessings of another room with foes, but makes none.</summary>
    public void EnterRoom() => Driver.Manager<EventManager>().OnRoomEnter?.Invoke(_room);

    /// <summary>Tells the blessings that the hero has left the room.</summary>
    public void LeaveRoom() => Driver.Manager<EventManager>().OnRoomExit?.Invoke(_room);

    public Enemy PutFoe(int x, int y) => Driver.Put<Enemy>("sparring-foe", x, y);

    /// <summary>The hero's normal blow hits the foe, wherever both stand.</summary>
    public void Strike(Enemy foe) =>
        Hero.AttackSystem.OnTargetHit(foe.HealthSystem, Hero.normalAttack, default, default);

    /// <summary>The hero turns and takes a step, each way.</summary>
    public void Walk(params Direction[] ways)
    {
        foreach (Direction way in ways)
        {
            Hero.Direction = way;
            if (!Hero.PerformMoveAction(GridRepository.Instance.GetGridInDirection(Hero.ThisGrid, way)))
                throw new InvalidOperationException($"{Hero} can't step {way}.");
            Driver.StepUntil(() => Hero.CurrentState == CharacterState.Idle, 2);
        }
    }

    /// <summary>The hero wins the blessing and lays it on that slot.</summary>
    public BlessInstance Lay(int slot, BlessInstance blessing) => Driver.Lay(slot, blessing);

    /// <summary>Lays a blessing with all of those tags.</summary>
    public BlessInstance Lay(int slot, params BlessTag[] tags) => Lay(slot, new BlessInstance(Record(tags), -1));

    public BlessInstance Lay(int slot, string name, BlessTag tag)
    {
        var blessing = new BlessInstance(Driver.Content.Get<Bless>(name), 1);
        blessing.ForceSetTag(tag);
        return Lay(slot, blessing);
    }

    /// <summary>Opens the board for a new blessing.</summary>
    /// <param name="told">Takes down what becomes of it.</param>
    public BlessInstance Offer(BlessTag tag, List<string>? told = null)
    {
        var blessing = new BlessInstance(Driver.Content.Get<Bless>("long-sword"), 1);
        blessing.ForceSetTag(tag);
        BlessBingoPopupController screen = PopupCanvasManager.Instance.blessBingoPopupController;
        if (told is not null)
        {
            screen.Confirmed += () => told.Add("confirmed");
            screen.Closed += () => told.Add("closed");
            screen.Disabled += () => told.Add("disabled");
        }
        screen.Open(Hero, blessing);
        Driver.Run(0.6f);
        return blessing;
    }

    public void EnterCamp()
    {
        Save.Progress.currentStage = StageType.Camp;
        Save.Progress.gameMode = GameModeType.Normal;
        Save.Progress.campBlessSeed = 12;
    }

    /// <summary>Astra's rewards take so many curses off the board at the start of a run.</summary>
    public void Reach(int rewards)
    {
        Driver.Manager<AstraManager>().rewardTable = new()
        {
            rewards =
            [
                .. Enumerable
                    .Range(0, rewards)
                    .Select(_ => new AstraRewardEntry { rewardType = AstraRewardType.RemoveStartingCurseSlot }),
            ],
        };
        Save.Server.astraHpLevel = 500;
    }

    /// <summary>Gives the hero a blessing that works at once, with all its tags and the values of the game.</summary>
    public BlessInstance Own(Bless record, int grade = 0)
    {
        var blessing = new BlessInstance(record, -1);
        blessing.SetBaseGrade(grade);
        Owned.AddBlessing(blessing);
        Owned.ReapplyAllBuffs();
        return blessing;
    }

    public BlessInstance Own(string name, int grade = 0) => Own(Driver.Content.Get<Bless>(name), grade);

    /// <summary>Gives the hero a blessing that works at once, with the same value of a tag at every grade.</summary>
    public BlessInstance Give(BlessBuff buff, params (BlessTag Tag, float Value)[] values)
    {
        Bless record = Record(buff);
        buff.possibleConditions =
        [
            .. values.Select(one => new ConditionData
            {
                possibleTag = one.Tag,
                valuesByGrade = [one.Value, one.Value, one.Value, one.Value],
            }),
        ];
        return Own(record);
    }

    /// <summary>Gives the hero a blessing of the game, but with those values.</summary>
    public BlessInstance Give(string name, params (BlessTag Tag, float Value)[] values)
    {
        // What the game holds stays as it is for the other tests.
        var copy = (BlessBuff)
            typeof(object)
                .GetMethod(nameof(MemberwiseClone), BindingFlags.Instance | BindingFlags.NonPublic)
                .Invoke(Driver.Content.Get<Bless>(name).buffEffect, null);
        return Give(copy, values);
    }

    /// <summary>What the only tag of that blessing gives, by grade.</summary>
    public float[] ValuesOf(string blessing) =>
        Driver.Content.Get<Bless>(blessing).buffEffect.possibleConditions.Single().valuesByGrade;

    /// <summary>The slots whose flag is set.</summary>
    public static List<int> Places(bool[] slots) => [.. Enumerable.Range(0, slots.Length).Where(slot => slots[slot])];

    public float Stat(StatType stat) => Hero.AttributeSystem.GetCalculateStat(stat);

    public void Dispose() => Driver.Dispose();
}
