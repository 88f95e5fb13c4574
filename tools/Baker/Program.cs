try
{
    return args switch
    {
        ["sheet", .. string[] rest] => Sheet.Draw(rest),
        ["strip", .. string[] rest] => Strip.Draw(rest),
        ["check", .. string[] rest] => Check.Run(rest),
        ["bake", .. string[] rest] => Bake.Run(rest),
        ["sounds"] => SoundBake.Run(),
        ["charts", .. [_, ..] songs] => ChartMaker.Run(Path.Combine(Checkout.Find(), "content"), songs),
        _ => Help(),
    };
}
catch (Exception e) when (e is FormatException or AggregateException { InnerException: FormatException })
{
    // Written as compilers do, so that a build shows each as its own error.
    foreach (Exception problem in e is AggregateException several ? [.. several.InnerExceptions] : new[] { e })
    foreach (string line in problem.Message.Split('\n'))
        Console.Error.WriteLine(line.Contains(": error : ") ? line : $"baker : error : {line}");
    return 1;
}

static int Help()
{
    Console.Error.WriteLine(
        """
        Baker sheet FILES_OR_FOLDERS -o out.png [--silhouette] [--cell 96]   pictures side by side
        Baker strip FIGURE -o out.png [--cell 96]                            a figure in all its clips
        Baker check [FILES_OR_FOLDERS]                                       what is wrong with pictures
        Baker bake [--out FOLDER]                                            atlas pages and their index, for the game
        Baker sounds                                                         effects and music from their recipes
        Baker charts SONGS                                                   which foes come with these songs
        """
    );
    return 2;
}
