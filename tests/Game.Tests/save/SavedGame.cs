using System.Text;
using Engine;

/// <summary>A game with nothing but its save and the content, on a disk that outlives it.</summary>
public sealed class SavedGame : IDisposable
{
    public SavedGame(IFiles? disk = null, string? file = null)
    {
        Disk = disk ?? new ForgetfulFiles();
        if (file is not null)
            Disk.Write("gameSave.json", Encoding.UTF8.GetBytes(file));
        Game = new Game(log: Log);
        Game.Add(Disk);
        Game.Add(new KeyValueStore(Disk));
        Game.Add<IChance>(new SeededChance(1));
        Game.Add(GameDriver.SharedContent);
        Save = new SceneObject("Save").Add<SaveLoadDataManager>();
        SleepingManagers.Add();
    }

    public Game Game { get; }
    public IFiles Disk { get; }
    public TestLog Log { get; } = new();
    public SaveLoadDataManager Save { get; }

    /// <summary>How often a save reached the disk.</summary>
    public int Written { get; private set; }

    public SavedGame Load()
    {
        Save.InitializeFromLocal();
        Save.OnLocalSaved += _ => Written++;
        return this;
    }

    public void Step(float seconds = 0)
    {
        for (int steps = Math.Max(1, (int)MathF.Ceiling(seconds * Clock.StepsPerSecond)); steps > 0; steps--)
            Game.Step();
    }

    /// <summary>Until all that was saved is on the disk.</summary>
    public bool Finish()
    {
        Task<bool> last;
        // Minutes of play may pass while the disk works, and the game saves now and then.
        do Await(last = Save.SaveToDisk());
        while (Save.SaveToDisk() != last);
        return last.Result;
    }

    public T Await<T>(Task<T> task)
    {
        for (DateTime end = DateTime.UtcNow.AddSeconds(30); !task.IsCompleted && DateTime.UtcNow < end; Thread.Yield())
            Game.Step();
        return task.IsCompletedSuccessfully ? task.Result : throw new TimeoutException("The disk did not answer.");
    }

    /// <summary>What another start of the game would find.</summary>
    public GameSaveData OnDisk()
    {
        Finish();
        return new WireJson().Read<GameSaveData>(Encoding.UTF8.GetString(Disk.Read("gameSave.json")));
    }

    public void Dispose() => Game.Dispose();
}
