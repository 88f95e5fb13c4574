using Engine;

/// <summary>A room of a run with a hero in it. On the same disk it is the same room of the same run.</summary>
public sealed class RunRoom : IDisposable
{
    const int Floor = 3;

    /// <param name="isNew">Otherwise the run that is on the disk goes on.</param>
    public RunRoom(IFiles? disk = null, bool? isNew = null, RoomType type = RoomType.Blessing, string run = "run")
    {
        Disk = disk ?? new ForgetfulFiles();
        Driver = GameDriver.Start("ground", files: Disk);
        Save.InitializeFromLocal();
        if (isNew ?? disk is null)
        {
            Save.Progress.currentStage = StageType.Prison;
            Save.ActiveRun.runId = run;
            Save.ActiveRun.runInProgress = true;
            // Or the run counts as broken and is forgotten.
            Save.Progress.currentStageData = new(1, [type], 1);
            Save.Runtime.bingoSize = (int)BingoSize.Size3x3;
        }
        Driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        Room = Driver.MakeRoom(type, Floor);
        Driver.Manager<StageManager>().FindOrCreateRoomSave(Room.roomData);
        Room.PlayerSpawnDatas.Add(new((int)PlayerType.Warrior, new(4, 1, 0), ""));
        Hero = Driver.Put<Player>("warrior", 4, 1);
        Driver.Manager<EventManager>().OnPlayerSpawned?.Invoke(Hero);
    }

    public GameDriver Driver { get; }
    public IFiles Disk { get; }
    public RoomController Room { get; }
    public Player Hero { get; }
    public SaveLoadDataManager Save => Driver.Manager<SaveLoadDataManager>();
    public RoomMinimalSave Record => Save.Progress.rooms.Single(room => room.floorIndex == Floor);
    public BlessBingoPopup Board => Popups.Get<BlessBingoPopup>();

    /// <summary>Puts a thing there as if the room had come with it.</summary>
    public T Place<T>(string template, int x, int y)
        where T : Component
    {
        SceneObject made = Driver.Content.Get<Template>(template).Copy();
        made.SetParent(Room.Object);
        made.Position = new(x, y);
        TileResolver.InitializeGridComponents(made, Driver[x, y], Room);
        return made.Get<T>() ?? throw new ArgumentException($"{template} is no {typeof(T).Name}.");
    }

    public void Enter()
    {
        Driver.Find<GameManager>().EnterRoom(Room);
        Driver.Find<GameManager>().BroadcastRoomStart(Room.roomData);
    }

    /// <summary>The player lays the blessing that waits on the board.</summary>
    /// <param name="slot">Below 0 he leaves the blessing behind.</param>
    public void Lay(int slot)
    {
        Driver.StepUntil(() => Board is { IsOpen: true, SourceBlessSlot.Object.IsActive: true }, 3);
        // For the first half second nothing can be confirmed.
        Driver.Run(0.6f);
        Driver.Drag(Board.SourceBlessSlot, slot < 0 ? Board.RemoveSlot : Board.CurrentBoard.slots[slot]);
        Driver.Click(Board.ConfirmButton);
        Driver.StepUntil(() => !Board.IsOpen, 5);
    }

    public void Dispose() => Driver.Dispose();
}
