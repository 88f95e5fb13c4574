/*
 * Checks the messages that explain a found item to a new player. The constructor sets up the state
 * for them: a room without foes, a run in progress and a save from a first run. Tests pick items
 * up with Take and then let time pass in Read, which returns the messages seen in that span.
 */
using Engine;
using Xunit;

/// <summary>Nobody new knew what gold was for.</summary>
public sealed class FindUsesTests : IDisposable
{
    const string Key = "<sprite=icons/key> 열쇠\n잠긴 상자를 연다. <color=#5834a6>모험 중</color>",
        PickAxe = "<sprite=icons/pickaxe> 곡괭이\n금이 간 벽을 부순다. <color=#5834a6>모험 중</color>";

    readonly GameDriver _ground = GameDriver.Start("ground");
    readonly SystemMessageUI _words;
    readonly Player _hero;

    public FindUsesTests()
    {
        _words = _ground.Open<PopupCanvasManager>().systemMessageUI;
        GameManager.Instance.CurrentRoom = new SceneObject("Room").Add<RoomController>();
        GameManager.Instance.SetState(GameManager.GameState.InRun);
        SaveLoadDataManager save = _ground.Find<SaveLoadDataManager>();
        (save.Local.normalRunCount, save.ActiveRun.runInProgress) = (1, true);
        // In his first run, before the camp has opened anything.
        save.Server.deathTutorialStarted = true;
        _hero = _ground.Put<Player>("warrior", 0, 0);
    }

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void What_is_found_first_is_explained_once_the_fight_is_over()
    {
        Enemy foe = _ground.PutTarget(6, 6);
        GameManager.Instance.CurrentRoom.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        // The key is found twice but may be explained once, and nothing is said while the foe
        // lives.
        Take("Key", "PickAxe", "Key");
        Assert.Empty(Read(seconds: 4));
        foe.HealthSystem.ForceKill();
        Assert.Equal([Key, PickAxe], Read(seconds: 16));
        Take("Key", "PickAxe");
        Assert.Empty(Read(seconds: 8));
    }

    [Fact]
    public void Words_that_others_took_the_place_of_come_again()
    {
        Take("Key");
        Assert.Equal([Key], Read(seconds: 4));
        // Another message takes the place of the key's words, which then have to return. A
        // transition hides them too, and they must come back after it.
        _ground.Find<PopupCanvasManager>().ShowSystemMessage("!", 1);
        Assert.Equal(["!"], Read(seconds: 2));
        Assert.Equal([Key], Read(seconds: 3));
        GameManager.Instance.onTransition = true;
        Assert.Empty(Read(seconds: 2));
        GameManager.Instance.onTransition = false;
        Assert.Equal([Key], Read(seconds: 10));
    }

    void Take(params IReadOnlyList<string> found)
    {
        foreach (string item in found)
            _ground.Content.Get<Item>(item).OnPickup(_hero, 1, 1, "");
    }

    List<string> Read(int seconds)
    {
        var read = new List<string>();
        // Looks four times a second and notes a text when it differs from the last one noted, so
        // words that stay up for four seconds give one entry. A text gone within a quarter of a
        // second can be missed.
        for (int i = 0; i < seconds * 4; i++)
        {
            _ground.Run(0.25f);
            if (_words.IsShowing && read.LastOrDefault() != _words.messageText.Value)
                read.Add(_words.messageText.Value);
        }
        return read;
    }
}
