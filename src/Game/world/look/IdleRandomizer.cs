using Engine;

/// <summary>Now and then somebody who waits looks around or scratches his head. No animator here has it.</summary>
public sealed class IdleRandomizer : StateBehaviour
{
    public override void Left(Animator animator, AnimatorState state)
    {
        if (state.name == "IdleLoop")
            animator.SetInt(
                "idleRandom",
                Game.Of<IChance>().Next(0, 10) switch
                {
                    < 2 => 1,
                    < 4 => 2,
                    _ => 0,
                }
            );
    }
}
