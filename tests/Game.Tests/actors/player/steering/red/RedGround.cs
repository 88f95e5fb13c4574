using System.Numerics;
using Engine;

/// <summary>
/// Heroes who may be busy when it gets red under them. A skeleton strikes three cells: that of the hero below it, and
/// those to his left and right.
/// </summary>
public abstract class RedGround
{
    public enum Busy
    {
        No,
        Striking,
        Stepping,
        UsingSkill,
        FacingFoeWhoGoes,
    }

    /// <summary>A hero whom every blow hurts.</summary>
    protected static Player PutBare(GameDriver ground, string who = "warrior", int y = 4)
    {
        Player hero = ground.Put<Player>(who, 4, y);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        return hero;
    }

    protected static void Keep(GameDriver ground, Player hero, Busy busy)
    {
        if (busy == Busy.Striking)
            hero.PerformAttackAction(hero.normalAttack);
        else if (busy == Busy.Stepping)
            hero.PerformMoveAction(hero.ThisGrid!); // Not null: he stands there.
        else if (busy == Busy.UsingSkill)
            hero.BeginAction(CharacterState.Attacking, 0.6f);
        else if (busy == Busy.FacingFoeWhoGoes)
            ground.Put<Enemy>("sparring-foe", 4, 3).TeleportToGrid(ground[4, 2]);
    }

    /// <summary>Where the mouse has to be for a click on that place.</summary>
    protected static Vector2 PlaceOf(GameDriver ground, float x, float y)
    {
        Camera camera = ground.Game.Drawing.Camera!; // Not null: it is open.
        return camera.ToCanvas(new(x, y));
    }
}
