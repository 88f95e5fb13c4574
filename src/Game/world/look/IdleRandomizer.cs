using Engine;

/// <summary>
/// Lets a waiting character look around or scratch his head now and then. No animator of this game uses it.
/// </summary>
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
