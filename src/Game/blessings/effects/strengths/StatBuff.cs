/// <summary>
/// Base class for blessings that only change stats for as long as the hero has them. Their conditions say which, and by
/// how much.
/// </summary>
public abstract class StatBuff : BlessBuff
{
    public override IActiveBuffEffect? EnterEffect(Player player, BlessInstance instance)
    {
        foreach (ConditionData condition in possibleConditions)
            player.ConditionHandler.AddEffect(
                condition,
                player,
                instance,
                instance.GetGradeForTag(condition.possibleTag)
            );
        return null;
    }
}
