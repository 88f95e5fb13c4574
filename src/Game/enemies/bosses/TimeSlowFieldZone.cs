/*
 * Lowers the move and attack speed of characters on the ground within a square of cells, for a
 * limited time. ActivateAt sets the middle and the end and looks around at once; Update then
 * repeats Look until the time is over and returns the object to the pool. Disabled lifts the
 * slowdown from whoever is still listed.
 */
using Engine;

/// <summary>A field that slows everybody who walks on it. It ends by itself.</summary>
public sealed class TimeSlowFieldZone : Component
{
    /// <summary>How far it reaches to each side of its middle, in cells.</summary>
    public int areaRadius = 1;
    public float moveSpeedReduction = 0.3f,
        attackSpeedReduction = 0.3f,
        seconds = 10;

    /// <summary>
    /// Whoever is listed carries this field's two modifiers; Free takes away both the entry and the
    /// modifiers.
    /// </summary>
    readonly List<Character> _slowedCharacters = [];
    Grid? _middle;
    double _end;

    public void ActivateAt(Grid centerGrid)
    {
        _middle = centerGrid;
        Object.Position = new(centerGrid.x, centerGrid.y);
        _end = Clock.Time + seconds;
        Look(centerGrid);
    }

    protected override void Disabled()
    {
        FreeAll();
        _middle = null;
    }

    protected override void Update()
    {
        if (_middle is not { } middle)
            return;
        if (Clock.IsOver(_end))
            Pool.Return(Object);
        else
            Look(middle);
    }

    // Checks everybody anew each time, since no event tells of those who are pushed out, carried away or killed.
    void Look(Grid middle)
    {
        // Runs backwards because Free removes the entry at i.
        for (int i = _slowedCharacters.Count - 1; i >= 0; i--)
            if (!IsHeld(_slowedCharacters[i], middle))
                Free(i);
        foreach (Grid cell in new CellSquare(middle, areaRadius))
        {
            // Someone already listed is skipped, or the modifiers would pile up with each Update.
            // IsHeld goes by the character's ThisGrid, not by the cell in which he was found.
            if (
                cell.GridEntity is not Character { AttributeSystem: var stats } character
                || _slowedCharacters.Contains(character)
                || !IsHeld(character, middle)
            )
                continue;
            _slowedCharacters.Add(character);
            stats.AddModifier(
                StatType.MoveSpeed,
                new(-moveSpeedReduction, ModifierType.Percent, this, StatModifierLayer.Run)
            );
            stats.AddModifier(
                StatType.AttackSpeed,
                new(-attackSpeedReduction, ModifierType.Percent, this, StatModifierLayer.Run)
            );
        }
    }

    /// <summary>
    /// With an areaRadius of 1 and the middle at (4, 4), cells from 3 to 5 count on both axes.
    /// </summary>
    bool IsHeld(Character character, Grid middle) =>
        character is { IsActive: true, IsDie: false, ThisGrid: { } cell, MoveSystem: var feet }
        && MovementTypePassRules.UsesGroundWalkableTiles(feet.MoveType)
        && Math.Abs(cell.x - middle.x) <= areaRadius
        && Math.Abs(cell.y - middle.y) <= areaRadius;

    void Free(int index)
    {
        _slowedCharacters[index].AttributeSystem.RemoveAllModifiersFromSource(this);
        _slowedCharacters.RemoveAt(index);
    }

    void FreeAll()
    {
        for (int i = _slowedCharacters.Count - 1; i >= 0; i--)
            Free(i);
    }
}
