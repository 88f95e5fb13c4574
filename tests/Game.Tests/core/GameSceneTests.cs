/*
 * Checks what outlives a scene and what must go with it. Managers, save and purse have to survive
 * a change of scene, while rooms, heroes, popups and pooled objects have to be forgotten and, in
 * the end, freed from memory. Most tests start a driver in a named scene, change something, load a
 * scene and run on for a moment before they look, as the effects of loading need steps of the game
 * to show.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Engine;
using QuestSystem;
using Xunit;

public sealed class GameSceneTests
{
    /// <summary>Cameras and canvases come and go with each scene, the older quests with the developer panel.</summary>
    static readonly Type[] _partsOfScenes =
    [
        typeof(QuestManager),
        typeof(CameraController),
        typeof(WorldSpaceCanvasRoot),
        typeof(PopupCanvasManager),
        typeof(DraggableIcon),
        typeof(FixedCanvasManager),
    ];

    [Fact]
    public void Every_manager_is_in_the_game_whatever_its_scene()
    {
        using var driver = GameDriver.Start("dim");
        List<Component> found = driver.FindAll<Component>();
        // Finds managers by their direct base class, a Singleton of some type. A class that
        // derives from another manager would not be noticed here.
        IEnumerable<Type> managers = typeof(GameManager)
            .Assembly.GetTypes()
            .Where(type =>
                type.BaseType is { IsGenericType: true } above
                && above.GetGenericTypeDefinition() == typeof(Singleton<>)
            );
        // What remains are the names of the missing ones, so a failure says which manager to add.
        Assert.Empty(
            managers.Except(_partsOfScenes).Except(found.Select(one => one.GetType())).Select(missing => missing.Name)
        );
    }

    [Fact]
    public void A_manager_that_is_missed_is_heard()
    {
        using var driver = GameDriver.Start("ground");
        // Takes the manager out of a running game. InstanceOrNone then answers null, while
        // Instance throws and names the missing type.
        driver.Find<ObjectPoolManager>().Object.Remove(driver.Find<ObjectPoolManager>());
        Assert.Null(ObjectPoolManager.InstanceOrNone);
        Exception missed = Assert.Throws<InvalidOperationException>(static () => ObjectPoolManager.Instance);
        Assert.Contains(nameof(ObjectPoolManager), missed.Message);
    }

    [Fact]
    public void Save_and_purse_outlive_the_scene()
    {
        using var driver = GameDriver.Start("dim");
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        save.Runtime.inventory.gold = 40;
        save.Server.goldenKey = 3;
        driver.Game.Scenes.Load("dim");
        driver.Run(0.5f);
        // Gold and keys were written into the save but are read through their managers, which
        // shows that these still work on the same save after the load.
        Assert.Equal(
            (save, 40, 3),
            (SaveLoadDataManager.Instance, ItemManager.Instance.Gold, UserCurrencyManager.Instance.GoldenKey)
        );
        // Stays null unless the save is really written, and null would fail the comparison with 3
        // below.
        GameSaveData? kept = null;
        save.OnLocalSaved += written => kept = written;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        // The writing may still be under way, even for an immediate save.
        driver.FinishSaving();
        Assert.Equal(3, kept?.server.goldenKey);
    }

    [Fact]
    public void Managers_forget_what_went_with_its_scene()
    {
        using var driver = GameDriver.Start("playground");
        GameManager manager = driver.Find<GameManager>();
        // Placed in the active scene, so that the room goes when the next scene is loaded.
        RoomController room = new SceneObject("Room", driver.Game.Scenes.Active).Add<RoomController>();
        manager.CurrentRoom = room;
        // Sets by hand what could keep the game paused, so that the load has something to clear.
        manager.onTransition = true;
        manager.onGameStop = true;
        manager.SetRoomPhase(GameManager.RoomPhase.Active);
        ObjectPoolManager.Instance.Get(driver.Content.Get<Template>("panic"), Vector2.Zero);
        SceneObject popup = new("Popup", driver.Find<PopupCanvasManager>().Object) { IsOn = false };
        popup.Add(new Box());
        popup.Add(new PopupUI()).Open();
        driver.Run(0.5f);
        // Makes sure that popup, hero and pooled object were there before the load. Otherwise
        // their absence afterwards would prove nothing.
        Assert.True(manager.onPopupOpen && manager.ActivePlayer is not null && driver.Game.Pool.Outstanding > 0);

        driver.Game.Scenes.Load("ground");
        driver.Run(0.1f);
        Assert.Equal(
            (null, null, null),
            (manager.CurrentRoom, manager.ActivePlayer, UIManager.Instance.CurrentOpenPopup)
        );
        // Play is no longer paused although stop, transition and popup were all set, time runs at
        // normal speed, and nothing taken from the pool is still out.
        Assert.Equal(
            (false, GameManager.RoomPhase.None, 1, 0),
            (
                manager.InGamePlayPauseCheck(),
                manager.CurrentRoomPhase,
                driver.Game.Clock.Scale,
                driver.Game.Pool.Outstanding
            )
        );
    }

    [Fact]
    public void The_game_runs_with_one_controller_however_often_its_scene_is_loaded()
    {
        using var driver = GameDriver.Start("1.Game");
        for (int visit = 0; visit < 3; visit++)
        {
            // Counts inactive managers too, so a second one that was merely switched off would be
            // found.
            Assert.Same(GameManager.Instance, Assert.Single(driver.FindAll<GameManager>(alsoInactive: true)));
            driver.Run(0.5f);
            // The scene must also work again after each visit: the first room is the lobby and the
            // grid can be found.
            Assert.Equal(RoomType.Lobby, StageManager.Instance.GetRoom(1).roomType);
            Assert.NotNull(GridRepository.Instance.GetGridAt(120, 40));
            driver.Game.Scenes.Load("1.Game");
            driver.Run(0.5f);
        }
    }

    [Theory]
    [InlineData("1.Game")]
    [InlineData("playground")]
    public void A_scene_that_was_left_leaves_the_memory_too(string scene)
    {
        using var driver = GameDriver.Start(scene);
        WeakReference left = Leave(driver, scene);
        // One collection may not be enough, as objects with finalizers go later and the game may
        // let go of some references only after further steps. Five tries bound the wait.
        for (int tries = 0; tries < 5 && left.IsAlive; tries++)
        {
            driver.Run(1);
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        Assert.False(left.IsAlive);
    }

    /// <summary>A method of its own, or the test itself would keep the scene in memory.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static WeakReference Leave(GameDriver driver, string scene)
    {
        driver.Run(1);
        // The camera controller stands for its scene, as it comes and goes with it. A weak
        // reference does not keep it alive.
        var left = new WeakReference(driver.Find<CameraController>());
        driver.Game.Scenes.Load(scene);
        driver.Run(1);
        return left;
    }
}
