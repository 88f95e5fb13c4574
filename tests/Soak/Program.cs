// Plays and saves without a window and ends with one line of JSON. What it can do:
return args switch
{
    ["--runs", string runs] => Runs.Play(int.Parse(runs), seed: 1),
    ["--runs", string runs, "--seed", string seed] => Runs.Play(int.Parse(runs), int.Parse(seed)),
    ["--kills", string times] => Kills.Run(int.Parse(times)),
    ["--saves", string times] => SaveTimes.Run(int.Parse(times)),
    ["--saves-of", string folder, string times] => SaveTimes.Measure(folder, int.Parse(times)),
    ["--save", string folder] => Kills.SaveUntilKilled(folder),
    _ => Explain(),
};

static int Explain()
{
    Console.Error.WriteLine("""
        --runs N       lets a bot play N runs; --seed S makes them others
        --kills N      kills a game that saves without pause N times, and looks for its save each time
        --save FOLDER  is that game
        --saves N      measures how long N late-game saves keep the game waiting
        """);
    return 2;
}
