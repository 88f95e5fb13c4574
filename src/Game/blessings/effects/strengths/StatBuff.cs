/// <summary>Changes stats as long as the hero has it. What and how much stands in its conditions.</summary>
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
