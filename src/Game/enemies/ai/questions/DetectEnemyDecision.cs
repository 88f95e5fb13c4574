/// <summary>Whether an opponent is near, even behind a wall.</summary>
public sealed class DetectEnemyDecision : DecisionSO
{
    public override bool Decide(StateMachine machine)
    {
        // Nobody is noticed during the entry phase, however near.
        if (GameManager.Instance.CurrentRoomPhase == GameManager.RoomPhase.Entry)
            return false;
        if (machine.Owner.ThisGrid is not { } middle)
            return false;
        Faction side = machine.Owner.AttackSystem.Faction;
        int range = machine.AiSightRange;
        // Both ends leave out the full range, so a range of 3 covers 2 cells to each side, a
        // square of 5 by 5. A range of 0 covers nothing and gives false.
        for (int x = middle.x - range + 1; x < middle.x + range; x++)
        for (int y = middle.y - range + 1; y < middle.y + range; y++)
            if (
                GridRepository.Instance.GetGridAt(x, y)?.GridEntity is Character { HealthSystem: var other }
                && other.Faction != side
            )
                return true;
        return false;
    }
}
