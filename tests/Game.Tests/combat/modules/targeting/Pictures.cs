using System.Numerics;

/// <summary>What a targeting module hits, drawn from above: 1 is hit first, then 2 ... 9, a, b ...</summary>
public static class Pictures
{
    /// <summary>The rows from the top, or "none" or "empty". Those who stand there aren't drawn.</summary>
    public static string Draw(BaseTargetingModule module, GridEntity? caster, GridEntity? target = null)
    {
        if (module.FindTargets(new(caster?.Object, target?.Object, default)) is not { } found)
            return "none";
        List<Vector3> places = found.Positions ?? found.Targets.ConvertAll(one => one.ThisGrid.vector3Pos);
        if (places.Count == 0)
            return "empty";
        Vector2Int size = GridRepository.Instance.mapGridSize;
        var rows = new char[size.y][];
        for (int row = 0; row < size.y; row++)
            rows[row] = [.. Enumerable.Repeat('.', size.x)];
        for (int i = 0; i < places.Count; i++)
            rows[size.y - 1 - (int)places[i].Y][(int)places[i].X] = "123456789abcdefghijklmnopqrstuvwxyz"[i];
        return string.Join(' ', rows.Select(row => new string(row)));
    }
}
