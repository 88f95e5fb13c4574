/// <summary>
/// Lets this method be called by that name: `[Trial("--runs", "plays them")] static int Play(int runs = 2, int seed =
/// 1)` is `Soak --runs 10`, and `--seed 3` fills the second. It answers 0, 1 when something was wrong, or <see
/// cref="Trials.Untried"/>. `./test --long` says no number to any, so what stands there takes half a minute at most.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class TrialAttribute(string name, string about) : Attribute
{
    public string Name => name;
    public string About => about;
}
