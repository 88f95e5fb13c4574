/// <summary>The options of which an effect is made: all of one kind on one piece. Their numbers add up.</summary>
sealed record WornOptions(
    EquipmentSpecialEffectRuntime Wearer,
    EquipmentInstance Piece,
    IReadOnlyList<EquipmentSubOption> All
)
{
    public float Value => Sum(static option => option.value);

    /// <summary>From 0 to 1.</summary>
    public float Chance =>
        Sum(static option => option.triggerChance > 1 ? option.triggerChance / 100 : option.triggerChance);

    public float Sum(Func<EquipmentSubOption, float> number) => All.Sum(number);

    /// <summary>The second number. Thresholds and times don't add up, so the first one counts.</summary>
    public float Auxiliary(float usual) =>
        All.Select(static option => option.auxiliaryValue).FirstOrDefault(static number => number > 0, usual);
}
