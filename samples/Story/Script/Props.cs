using System.Collections;
using Storvane.Player;
using Storvane.Player.Commands;

namespace Storvane.Samples.Story;

/// <summary>What there is for a script to use, by the names that it writes.</summary>
/// <param name="files">Pictures, sounds, effects and films.</param>
/// <param name="prices">The keys of the choices that cost something in this season.</param>
/// <param name="motions">For each character the motions that it knows.</param>
internal sealed class Props(
    Scene2DData scene, IEnumerable<string> files, IEnumerable<string> prices, IReadOnlyDictionary<string, string[]> motions)
{
    private readonly HashSet<string> _content = [.. files, .. scene.descriptions!.Select(description => description!.id!)];
    private readonly HashSet<string> _prices = [.. prices];
    private readonly string[] _layers = [.. scene.layers!.Select(layer => layer!.name!)];

    /// <summary>For each description the variables that it listens to, with the values that show something; none where any text does.</summary>
    private readonly Dictionary<string, ILookup<string, string>> _variables = scene.descriptions!.ToDictionary(
        description => description!.id!,
        description => VariablesOf(description).SelectMany(
            variable => variable.Values.DefaultIfEmpty(""), (variable, value) => (variable.Name, value)).Distinct()
            .ToLookup(variable => variable.Name, variable => variable.value));

    /// <param name="description">What the command's object is on the stage; null if it isn't there.</param>
    /// <exception cref="FormatException">The command names something that there isn't.</exception>
    public void Check(Command command, string? description)
    {
        if (Members.ContentOf(command).FirstOrDefault(name => !_content.Contains(name)) is { } unknown)
        {
            var similar = _content.FirstOrDefault(name => name.Contains(unknown, StringComparison.OrdinalIgnoreCase));
            throw new FormatException($"the story has no “{unknown}”{(similar is null ? "" : $", but “{similar}”")}");
        }
        foreach (var layer in Members.LayersOf(command))
            Words.OneOf(_layers, layer);
        if (command is Choice { purchaseID: { } key } && !_prices.Contains(key))
            throw new FormatException($"“{key}” has no price in this season: Offers.cs lists the choices that cost something");
        if (description is null || !_variables.TryGetValue(description, out var variables))
            return;
        if (command is AnimateObject { animation: { } motion } && motions.TryGetValue(description, out var known))
            Words.OneOf(known, motion);
        foreach (var (name, value) in command is SetObjectVars set ? set.variables : [])
        {
            if (variables.Count == 0)
                throw new FormatException($"“{description}” has no variables");
            Words.OneOf([.. variables.Select(variable => variable.Key)], name);
            // Any other value than its only one switches something off. Those of the story's variables aren't known yet.
            if (variables[name].Count() > 1 && !value.Contains('<'))
                Words.OneOf([.. variables[name]], value);
        }
    }

    private static IEnumerable<(string Name, IEnumerable<string> Values)> VariablesOf(object? part) => part switch
    {
        TextNode.Description { variable: { } name } => [(name, [])],
        VariantsNode.Description variants => VariablesOf(variants.values!.Values).Prepend((variants.name!, variants.values.Keys)),
        // Its displays are named like the values that they are for.
        DragonbonesVariantsNode.Description variants =>
            from displays in variants.slots!.Values
            from condition in displays!.Values.SelectMany(display => display!.conditions ?? [])
            select (condition!.name!, displays.Keys.AsEnumerable()),
        TransformNode.Description group => VariablesOf(group.children),
        IEnumerable parts => parts.Cast<object?>().SelectMany(VariablesOf),
        _ => []
    };
}
