/// <summary>Whether it is the only enemy that is left in the room.</summary>
public sealed class IsLastFoeDecision : DecisionSO
{
    public override bool Decide(StateMachine machine) => GameManager.Instance.CurrentRoom?.GetAliveEnemyCount() == 1;
}
