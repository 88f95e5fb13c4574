using System.Reflection;
using Engine;

/// <summary>A hero with an empty board.</summary>
public sealed class BoardGame : IDisposable
{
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

    /// <summary>One with conditions of those tags.</summary>
    public static Bless Record(params BlessTag[] tags) => Record(new BlessBuff(), tags);

    public static Bless Record(BlessBuff buff, params BlessTag[] tags)
    {
        buff.possibleConditions = [.. tags.Select(tag => new ConditionData { possibleTag = tag })];
        return new()
        {
            itemID = 1,
            localizedName = null,
            itemIcon = null,
            itemCategory = ItemCategory.Blessing,
            buffEffect = buff,
        };
    }

    /// <summary>As it goes on after a load.</summary>
    public void Spawn() => Driver.Manager<EventManager>().OnPlayerSpawned?.Invoke(Hero);

    /// <summary>Another room with foes, as far as blessings are told of it.</summary>
    public void EnterRoom() =>
        Driver.Manager<EventManager>().OnRoomEnter?.Invoke(new(default, RoomType.CombatNoSecret, 9, 0, 0));

    /// <summary>The hero wins it and lays it on that slot.</summary>
    public BlessInstance Lay(int slot, BlessInstance blessing)
    {
        BlessInstance?[,] board = Board.GetCurrentBoardState();
        board.Put(slot, blessing);
        Blessings.ConfirmBlessingPlacement(Hero, blessing, null, board);
        return blessing;
    }

    /// <summary>With all its tags.</summary>
    public BlessInstance Lay(int slot, params BlessTag[] tags) => Lay(slot, new BlessInstance(Record(tags), -1));

    public BlessInstance Lay(int slot, string name, BlessTag tag)
    {
        var blessing = new BlessInstance(Driver.Content.Get<Bless>(name), 1);
        blessing.ForceSetTag(tag);
        return Lay(slot, blessing);
    }

    public void EnterCamp()
    {
        Save.Progress.currentStage = StageType.Camp;
        Save.Progress.gameMode = GameModeType.Normal;
        Save.Progress.campBlessSeed = 12;
    }

    /// <summary>That many curses fewer at the start, by Astra's rewards.</summary>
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

    /// <summary>At work at once, with all its tags, as it is in the game.</summary>
    public BlessInstance Own(Bless record, int grade = 0)
    {
        var blessing = new BlessInstance(record, -1);
        blessing.SetBaseGrade(grade);
        Owned.AddBlessing(blessing);
        Owned.ReapplyAllBuffs();
        return blessing;
    }

    public BlessInstance Own(string name, int grade = 0) => Own(Driver.Content.Get<Bless>(name), grade);

    /// <summary>At work at once, with that value for each of its tags at every grade.</summary>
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

    /// <summary>As in the game, but with those values.</summary>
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

    public float Stat(StatType stat) => Hero.AttributeSystem.GetCalculateStat(stat);

    public void Dispose() => Driver.Dispose();
}
