using System.Numerics;
using Engine;

/// <summary>A hero who is steered by the mouse.</summary>
public abstract class MouseGround : HeroGround
{
    protected MouseGround()
    {
        Driver.Open<FixedCanvasManager>();
        Driver.Run(0.2f);
    }

    /// <summary>A foe that stays where it is.</summary>
    protected Enemy Stand(int x, int y)
    {
        Enemy foe = Driver.Put<Enemy>("panic", x, y);
        foe.SetAIEnabled(false);
        return foe;
    }

    /// <summary>One that stays where it is, in a row with the hero.</summary>
    protected Enemy PutTall(string name, int x)
    {
        Enemy foe = Driver.Put<Enemy>(name, x, 4);
        foe.SetAIEnabled(false);
        Driver.Run(0.1f);
        // A boss makes an entrance.
        Driver.StepUntil(static () => !GameManager.Instance.InGamePlayPauseCheck(), 10);
        Driver.Run(1);
        return foe;
    }

    /// <summary>Lets a foe live in the room, far away from the hero.</summary>
    protected void BeginFight()
    {
        RoomController room = Driver.MakeRoom(RoomType.Combat);
        room.RegisterSpawnedEnemy(Stand(8, 8), countTowardsClear: true);
        Driver.Find<GameManager>().EnterRoom(room);
    }

    protected void Click(float x, float y, float secondsAfter = 0.6f)
    {
        Driver.Tap(PlaceOf(x, y), finger: InputEvent.Mouse);
        Driver.Run(secondsAfter);
    }

    /// <summary>Another hero instead of the usual one.</summary>
    protected Player PutInstead(string name, int x = 4)
    {
        GameManager.AllPlayers.Remove(Hero);
        return Driver.Put<Player>(name, x, 2);
    }

    protected Vector2 PlaceOf(float x, float y) => Driver.Game.Drawing.Camera.ToCanvas(new(x, y));
}
