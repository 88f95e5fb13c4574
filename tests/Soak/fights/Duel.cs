/// <summary>
/// A place where something strikes at a hero again and again. <see cref="Hands"/> tries it with an ordinary hand. Each
/// kind of opponent has a file that lists its duels, and a line in <see cref="Hands"/>.
/// </summary>
/// <param name="name">What the table calls the opponent.</param>
abstract class Duel(string name)
{
    public string Name => name;

    /// <summary>Makes the game, with a hero in it and whatever strikes at him.</summary>
    public abstract GameDriver Begin(int seed);

    /// <summary>
    /// Called after each step, to bring back who has fallen, and to <see cref="WarningWatch.Mark"/> the cells on which
    /// a player sees danger that isn't red.
    /// </summary>
    public virtual void Step(GameDriver driver, WarningWatch watch) { }
}
