static class Sorted
{
    /// <summary>The number that this part of all doesn't exceed: 0.5 gives the median.</summary>
    public static double At(List<double> sorted, double part) =>
        sorted.Count == 0 ? 0 : Math.Round(sorted[(int)(part * (sorted.Count - 1))], 2);

    public static object Summary(List<double> sorted) =>
        new
        {
            median = At(sorted, 0.5),
            of99In100 = At(sorted, 0.99),
            most = At(sorted, 1),
        };
}
