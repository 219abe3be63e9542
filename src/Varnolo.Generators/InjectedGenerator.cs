using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Varnolo.Generators;

/// <summary>Generates the part of a class that sets its properties marked <c>[Injected]</c> to the registered services.</summary>
[Generator]
public sealed class InjectedGenerator : IIncrementalGenerator
{
    private const string Services = "Varnolo.Core.Services";
    private const string AttributeName = "InjectedAttribute";

    private static readonly SymbolDisplayFormat FullName =
        SymbolDisplayFormat.FullyQualifiedFormat.AddMiscellaneousOptions(SymbolDisplayMiscellaneousOptions.IncludeNullableReferenceTypeModifier);

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        // The first marked property of a class generates the code for all of them. This step only returns text, so that later
        // steps don't run as long as the text stays the same.
        var parts = context.SyntaxProvider.ForAttributeWithMetadataName($"{Services}.{AttributeName}", static (_, _) => true, static (found, _) =>
        {
            var type = found.TargetSymbol.ContainingType;
            var injected = type.GetMembers().OfType<IPropertySymbol>().Where(IsMarked).ToArray();
            return SymbolEqualityComparer.Default.Equals(found.TargetSymbol, injected[0]) ? (File: GetFileName(type), Text: Write(type, injected)) : default;
        });
        context.RegisterSourceOutput(parts.Where(static part => part.File != null), static (output, part) => output.AddSource(part.File, part.Text));
    }

    private static bool IsMarked(IPropertySymbol property) => property.GetAttributes().Any(static attribute => attribute.AttributeClass?.Name == AttributeName);

    private static string GetFileName(INamedTypeSymbol type) => $"{type.ToDisplayString().Replace('<', '(').Replace('>', ')')}.g.cs";

    private static string Write(INamedTypeSymbol type, IPropertySymbol[] injected) => $$"""
        #nullable enable
        namespace {{type.ContainingNamespace.ToDisplayString()}};

        partial class {{type.ToDisplayString(SymbolDisplayFormat.MinimallyQualifiedFormat)}}
        {
        {{Lines(injected, static property => $"""
                private {GetService(property)} __{property.Name} = null!;
                {SyntaxFacts.GetText(property.DeclaredAccessibility)} partial {property.Type.ToDisplayString(FullName)} {property.Name} => __{property.Name};
            """)}}

            public override void ResolveDependencies(global::{{Services}}.ServiceDependencyResolver dependencyResolver)
            {
                base.ResolveDependencies(dependencyResolver);
        {{Lines(injected, static property => $"        dependencyResolver.Inject(out __{property.Name});")}}
                OnResolved(dependencyResolver);
            }

            partial void OnResolved(global::{{Services}}.ServiceDependencyResolver dependencyResolver);
        }

        """;

    /// <summary>Returns the type under which the service is registered, even if the property is nullable.</summary>
    private static string GetService(IPropertySymbol property) =>
        property.Type.WithNullableAnnotation(NullableAnnotation.NotAnnotated).ToDisplayString(FullName);

    private static string Lines(IPropertySymbol[] properties, Func<IPropertySymbol, string> write) => string.Join("\n", properties.Select(write));
}
