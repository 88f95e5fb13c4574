using Engine;
using Xunit;

/// <summary>A clock beside him strikes a cross of red cells, and the ones above and below him are safe.</summary>
public sealed class ClickAfterBlowTests : MouseGround
{
    const float ReactionSeconds = 0.42f,
        PressSeconds = 0.09f;

    /// <param name="seconds">How long after the red he lets go of his last press at the foe.</param>
    /// <param name="heldSeconds">For how long he has pressed. A long press is his skill.</param>
    [Theory]
    [InlineData(0.05f, 0.09f)]
    [InlineData(0.15f, 0.09f)]
    [InlineData(0.25f, 0.09f)]
    [InlineData(0.35f, 0.09f)]
    [InlineData(0.05f, 1.2f)]
    [InlineData(0.2f, 1.2f)]
    [InlineData(0.35f, 1.2f)]
    public void An_ordinary_hand_gets_out_of_the_red_by_a_click_right_after_its_blow(float seconds, float heldSeconds)
    {
        double red = Fight(null, out _);
        Assert.Equal(1, Fight(red, out bool isHit));
        Assert.False(isHit);

        // Returns when it gets red if nobody presses, and else how far he has stepped aside.
        double Fight(double? redAt, out bool wasHit)
        {
            using var ground = GameDriver.Start("ground");
            ground.Open<FixedCanvasManager>();
            Player hero = ground.Put<Player>("warrior", 4, 4);
            hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
            hero.AttributeSystem.SetBaseStat(StatType.Attack, 1);
            RoomController room = ground.MakeRoom(RoomType.Combat);
            Enemy foe = ground.Put<Enemy>("clock", 5, 4);
            room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
            ground.Find<GameManager>().EnterRoom(room);
            int health = hero.CurrentHp;
            wasHit = false;
            if (redAt is not { } appears)
            {
                ground.StepUntil(() => Red.LiesOn(ground[4, 4]), maxSeconds: 8);
                return ground.Game.Clock.Time;
            }
            Camera camera = ground.Game.Drawing.Camera!; // Not null: it is open.
            ground.StepUntil(() => ground.Game.Clock.Time >= appears + seconds - heldSeconds, maxSeconds: 8);
            ground.Tap(camera.ToCanvas(new(5, 4)), heldSeconds, InputEvent.Mouse);
            ground.StepUntil(() => ground.Game.Clock.Time >= appears + ReactionSeconds, maxSeconds: 1);
            ground.Tap(camera.ToCanvas(new(4, 5)), PressSeconds, InputEvent.Mouse);
            ground.Run(0.9f);
            wasHit = hero.CurrentHp < health;
            return hero.ThisGrid!.pos.y - 4; // Not null: he stands somewhere.
        }
    }
}
